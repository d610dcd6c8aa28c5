#pragma once

// Has what the table shows first drawn in the background, so that its first frames don't wait for it.
void PrepareTablePictures();
