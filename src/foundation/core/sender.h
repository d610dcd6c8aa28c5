#pragma once

// Who posted a notification: `this`, as a rule. Good for telling posters apart, and for nothing else.
using Sender = const void*;
