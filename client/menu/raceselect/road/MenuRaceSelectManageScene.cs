using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

/// <summary>
/// Between the menus and a race; shows nothing itself. Every road comes here before and after its race, and each time the next step is
/// taken: choose a machine, run the race, take what it has paid, or go back to where the road began.
/// </summary>
[SceneBehaviour]
public sealed partial class MenuRaceSelectManageScene : MenuScreen
{
    [SceneData]
    private GameObject m_obj_ground = null!;

    [SceneData]
    private RawImage m_picture_ground = null!;

    private MenuRaceSelectManager m_manager = null!;

    /// <summary>White over the screen while the races of a player who was away are fetched.</summary>
    private Fader? m_fader;

    /// <param name="entry_info">Machines to enter at once.</param>
    /// <param name="prev_manager">Of the feature that the road starts from.</param>
    public static SceneRequest? ChangeScene(
        MenuRaceSelectManager? manager,
        RaceType scene_type,
        List<EntryInfo?>? entry_info = null,
        object? prev_manager = null,
        MenuRaceSelectAutoPlay.AutoModeType autoplay_type = MenuRaceSelectAutoPlay.AutoModeType.None
    )
    {
        if (SceneStock.GetActiveSceneObject() is not { } scene)
            return null;
        ModelMachine.GetFacade()?.Camera.OrNull()?.GameObject.SetActive(false);
        return scene.ChangeScene(SceneID.RaceManageScene, manager, scene_type, entry_info, prev_manager, autoplay_type);
    }

    /// <summary>Only some kinds of road have one.</summary>
    protected override bool HasBackGround => false;

    protected override void Gather(Needs needs, object?[] arg)
    {
        // A race comes back with the first two only: the road keeps the rest.
        bool comes_from_race = arg.Length == 2;
        RaceType type = arg.ElementAtOrDefault(1) switch
        {
            RaceType given_type => given_type,
            int number => (RaceType)number,
            _ => RaceType.Invalid,
        };
        m_manager = arg.Length > 1 && arg[0] is MenuRaceSelectManager given ? given : NewRoad(type);
        m_manager.SceneObject = m_scene_object;
        m_manager.SelectRaceType = type;
        if (arg.Length > 4)
        {
            foreach (EntryInfo? entry in arg[2] as List<EntryInfo?> ?? [])
                if (entry is not null)
                    m_manager.AddEntryInfo(entry.MachineSlot, entry.BatteryItemId);
            m_manager.PrevManager ??= arg[3];
            if (arg[4] is MenuRaceSelectAutoPlay.AutoModeType mode)
                m_manager.SelectAutoModeType = mode;
        }
        m_manager.Kind.CompleteRace();
        // Until the next screen is ready, and under the windows that tell what was paid.
        m_obj_ground.SetActive(comes_from_race && StandingPicture.Instance?.ShowRace(m_picture_ground) == true);
        AskForNextStep(needs);
    }

    protected override void Setup() => setup(false);

    /// <summary>What the kind of road needs to know before its next step.</summary>
    private void AskForNextStep(Needs needs)
    {
        RaceKind kind = m_manager.Kind;
        m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
        Footer.GetFacade()?.ChangeSelect(new Footer.ChangeSelectInfo(kind.RoadTab) { flag_stop_chat = kind.StopsChat });
        if (kind.HasBackGround)
            m_scene_object.AddSceneWithTag(SceneID.BackGround);
        needs.Answer((Action done) => kind.Prepare(this, done));
        needs.Table(UserDataHolder.UserInfo);
    }

    protected override void OnDestroyed() => m_fader.OrNull()?.CloseFader(null);

    private static MenuRaceSelectManager NewRoad(RaceType type)
    {
        MenuRaceSelectManager manager = GetInstance();
        if (type == RaceType.FriendMatch && LocalData.GetInstance() is { } settings)
            (manager.SelectFriendMatchRaceUniqueId, manager.SelectFriendMatchRaceRoomCode) = (
                settings.RaceFriendUniqueId,
                settings.RaceFriendRoomCode
            );
        manager.FlagBoot = type == RaceType.Boot;
        return manager;
    }

    /// <summary>Takes the road's next step. Result screens come back here when they close.</summary>
    internal void setup(bool flag_pitbox)
    {
        if (flag_pitbox)
            changeSceneBack(true);
        else
            m_manager.Kind.Next(this);
    }

    private void GoBack()
    {
        m_manager.ClearRaceLists();
        changeSceneBack(false);
    }
}
