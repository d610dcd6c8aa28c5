#pragma once

// What nearly every file of the game needs of the engine, by its bare names.

#include "engine/core/clock.h"
#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/format.h"
#include "engine/core/global.h"
#include "engine/core/log.h"
#include "engine/core/math.h"
#include "engine/core/ordered_map.h"
#include "engine/core/program.h"
#include "engine/core/random.h"
#include "engine/core/ref.h"
#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/core/screen.h"
#include "engine/core/templates.h"
#include "engine/core/text.h"
#include "engine/core/timers.h"
#include "engine/core/type_name.h"

using namespace engine;
