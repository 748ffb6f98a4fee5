/*
 * Lists the kinds of race by which RaceSceneManager tells tutorials, practice runs, team races and
 * races celebrating only winners apart.
 */
namespace Tavrin.Client.Race;

public sealed partial class RaceSceneManager
{
    public sealed partial class SceneArgs
    {
        public enum Type
        {
            NORMAL, REPLAY, WORLD_RACE, WORLD_BOSS, TEST_RUN, COURSE_EDIT_TEST_RUN, TEAM_COURSE_TIME_ATTACK, TEAM_BATTLE_TEST_RUN, TEAM_BATTLE, TUTORIAL_1, TUTORIAL_2,
            PVP, UGC_FREE_BATTLE, UGC_TEST_RUN, UGC_OWNER_BATTLE,
        }
    }
}
