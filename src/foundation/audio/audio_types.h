#pragma once

#include "engine/audio/audio_mixer.h"

using eAudioMixerGroup = engine::MixerGroup;

// Every clip of the audio manager. The number is its place in the audio database.
NAMED_ENUM(eAudioTypes, AMB_city_level1_day, AMB_city_level1_night, AMB_city_level2_day, AMB_city_level2_night,
           AMB_city_level3_day, AMB_city_level3_night, AMB_london_loop_01, AMB_newyork_loop_01, AMB_paris_loop_01,
           AMB_tokyo_loop_01, FTUE_prompt_appear_chimes, FTUE_UI_woosh, MUS_london_loop_01, MUS_london_loop_01_locked,
           MUS_newyork_loop_01, MUS_newyork_loop_01_locked, MUS_newyork_loop_02, MUS_newyork_loop_02_locked,
           MUS_newyork_loop_03, MUS_newyork_loop_03_locked, MUS_paris_loop_01, MUS_paris_loop_01_locked,
           MUS_tokyo_loop_01, MUS_tokyo_loop_01_locked, SFX_gameplay_cards_deal, SFX_gameplay_cards_end_of_trick,
           SFX_gameplay_cards_get_cards_passed, SFX_gameplay_cards_pass_cards, SFX_gameplay_cards_play01,
           SFX_gameplay_cards_play02, SFX_gameplay_cards_play03, SFX_gameplay_cards_play04, SFX_gameplay_cards_play05,
           SFX_gameplay_cards_play06, SFX_gameplay_cards_play07, SFX_gameplay_cards_play08, SFX_gameplay_cards_play09,
           SFX_gameplay_cards_play10, SFX_gameplay_cards_select_to_pass01, SFX_gameplay_cards_select_to_pass02,
           SFX_gameplay_cards_select_to_pass03, SFX_gameplay_crowd_cheer01, SFX_gameplay_crowd_cheer02,
           SFX_gameplay_crowd_cheer03, SFX_gameplay_fireworks_loop, SFX_gameplay_fireworks_start,
           SFX_gameplay_game_forfeit, SFX_gameplay_game_lost, SFX_gameplay_game_won, SFX_gameplay_hearts_broken,
           SFX_gameplay_hearts_opponent_takeA, SFX_gameplay_hearts_opponent_takeB, SFX_gameplay_hearts_opponent_takeC,
           SFX_gameplay_hearts_opponent_takeD, SFX_gameplay_hearts_player_takeA, SFX_gameplay_hearts_player_takeB,
           SFX_gameplay_hearts_player_takeC, SFX_gameplay_hearts_player_takeD, SFX_gameplay_hearts_queen_of_spades,
           SFX_gameplay_post_round_ranking_down, SFX_gameplay_post_round_ranking_up,
           SFX_gameplay_round_reinforcement_AMAZING, SFX_gameplay_round_reinforcement_GOOD,
           SFX_gameplay_round_reinforcement_GREAT, SFX_gameplay_SP_bar_fill, SFX_metagame_gems_awarded,
           SFX_metagame_gems_purchased, SFX_metagame_gems_spent, SFX_metagame_level_up_01_start_chime,
           SFX_metagame_level_up_02_portrait_descend_woosh, SFX_metagame_level_up_03_main_chime_choir_aah,
           SFX_metagame_level_up_04_sparkle_arc_sizzle_woosh, SFX_metagame_level_up_05_portrait_meter_fill_chime,
           SFX_metagame_level_up_06_blue_swirling_circle_movement, SFX_metagame_level_up_07_sparkle_arc_sizzle_wooshB,
           SFX_metagame_level_up_08_portrait_rise_woosh, SFX_metagame_location_unlocked, SFX_metagame_powerup_recieved,
           SFX_metagame_prizebox_daily_stamp, SFX_metagame_prizebox_fall, SFX_metagame_prizebox_idle_opened,
           SFX_metagame_prizebox_idle_unopened, SFX_metagame_prizebox_land, SFX_metagame_prizebox_open,
           SFX_metagame_prizebox_prize_collect, SFX_metagame_prizebox_woosh_out, SFX_metagame_souvenir_options_appear,
           SFX_metagame_souvenir_select_and_place, SFX_metagame_souvenir_unlock,
           SFX_metagame_souvenir_unlocking_sizzle_woosh, SFX_metagame_XP_awarded, SFX_powerups_generic_complete,
           SFX_powerups_generic_use, SFX_powerups_golden_hand_01_bar_sizzle,
           SFX_powerups_golden_hand_02_cards_turn_gold, SFX_powerups_golden_hand_03_cards_returned_to_hand,
           SFX_powerups_points_blocker_01_start_sparkle, SFX_powerups_points_blocker_02_lockdown,
           SFX_powerups_undo_01_start, SFX_powerups_undo_02_rewind, SFX_ui_click_generic, SFX_ui_click_incorrect,
           SFX_ui_click_unselectable, SFX_ui_generic_text_movement, SFX_ui_loadscreen_loop, SFX_ui_lobby_city_swipe,
           SFX_ui_lobby_open, SFX_ui_pause, SFX_ui_pause_resume, SFX_ui_round_start_text, SFX_ui_summary_drop,
           SFX_ui_summary_rise);
