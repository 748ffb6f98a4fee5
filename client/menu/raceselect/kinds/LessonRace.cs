namespace Tavrin.Client.Menu;

/// <summary>A new player's own two races, before there is a garage or a name.</summary>
internal sealed class LessonRace(MenuRaceSelectManager road) : RaceKind(road)
{
    private static readonly int[] s_lessons = [Definitions.Tutorial.RACE_INTRODUCTION_1, Definitions.Tutorial.RACE_INTRODUCTION_2];

    /// <summary>The number of the race that comes next; -1 when both are done.</summary>
    public static int NextNumber => Array.FindIndex(s_lessons, static id => !MenuTutorialManager.CheckClear(id));

    public override Footer.TopModeButtonType RoadTab => Footer.TopModeButtonType.Race;
    public override bool HasBackGround => false;
    public override bool LeadsToPage => true;

    /// <summary>The race just run was a lesson: it is done.</summary>
    public override void Prepare(MenuRaceSelectManageScene hub, Action on_ready)
    {
        UserDataHolder.UserInfo.Synchronize();
        int number = Road.FlagTutorialBattle ? NextNumber : -1;
        if (number < 0)
        {
            on_ready();
            return;
        }
        MenuTutorialManager.GetInstance().ActiveTutorialId = s_lessons[number];
        MenuTutorialManager.RequestClear(
            (is_cleared, _) =>
            {
                MenuTutorialManager.GetInstance().ActiveTutorialId = 0;
                if (is_cleared)
                    on_ready();
                else // home is empty yet; from the title the road goes on
                    ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.HttpConnectionUnknownError);
            },
            tells_refusal: true
        );
    }

    public override void Next(MenuRaceSelectManageScene hub) => hub.setupTutorialBattle();

    /// <summary>On to the first name, or to where that is asked for.</summary>
    public override bool ReturnToStart(MenuRaceSelectManageScene hub)
    {
        if (
            MenuTutorialManager.CheckClear(Definitions.Tutorial.MACHINE_SPACE_1_OPEN)
            && !MenuTutorialManager.CheckClear(Definitions.Tutorial.UPDATE_USER_NAME)
        )
            MenuRacerCreate.ChangeScene();
        else
            Road.SceneObject?.ChangeScene(SceneID.EntranceScene, Road.SceneObject, SceneID.RacerCreate, new object?[] { null });
        return true;
    }
}
