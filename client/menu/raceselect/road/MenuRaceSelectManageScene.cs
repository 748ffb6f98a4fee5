using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

/// <summary>
/// Between the menus and a race; shows nothing itself. Every road comes here before and after its race, and each time the next step is
/// taken: choose a machine, run the race, take what it has paid, or go back to where the road began.
/// </summary>
[SceneBehaviour]
public sealed partial class MenuRaceSelectManageScene : MenuScreen
{
    public sealed record Opening
    {
        /// <summary>Of the road that goes on; without it a new one begins.</summary>
        public MenuRaceSelectManager? Manager { get; init; }
        public RaceType Type { get; init; } = RaceType.Invalid;

        /// <summary>Machines to enter at once.</summary>
        public List<EntryInfo?> Entries { get; init; } = [];

        /// <summary>Of the feature that the road starts from.</summary>
        public object? PrevManager { get; init; }

        /// <summary>None: the road goes on as it was.</summary>
        public MenuRaceSelectAutoPlay.AutoModeType? AutoMode { get; init; }
        public bool ComesFromRace { get; init; }

        /// <summary>Its result couldn't be shown in the race.</summary>
        public RaceEntry? UntoldRace { get; init; }
    }

    [SceneData]
    private GameObject m_obj_ground = null!;

    [SceneData]
    private RawImage m_picture_ground = null!;

    private MenuRaceSelectManager m_manager = null!;
    private RaceEntry? m_untold_race;

    /// <summary>Lies over the screen while the races of a player who was away are fetched.</summary>
    private Fader? m_fader;

    internal bool ComesFromRace { get; private set; }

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
        return scene.ChangeScene(
            SceneID.RaceManageScene,
            new Opening
            {
                Manager = manager,
                Type = scene_type,
                Entries = entry_info ?? [],
                PrevManager = prev_manager,
                AutoMode = autoplay_type,
            }
        );
    }

    /// <summary>Only some kinds of road have one.</summary>
    protected override bool HasBackGround => false;

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager ?? NewRoad(opening.Type);
        m_manager.SceneObject = m_scene_object;
        m_untold_race = opening.UntoldRace;
        ComesFromRace = opening.ComesFromRace;
        m_manager.SelectRaceType = opening.Type;
        m_manager.UsesBattery = false;
        foreach (EntryInfo? entry in opening.Entries)
            if (entry is not null)
                m_manager.AddEntryInfo(entry.MachineSlot, entry.BatteryItemId);
        m_manager.PrevManager ??= opening.PrevManager;
        m_manager.SelectAutoModeType = opening.AutoMode ?? m_manager.SelectAutoModeType;
        m_manager.Kind.CompleteRace();
        // Until the next screen is ready, and under the windows that tell what was paid.
        m_obj_ground.SetActive(ComesFromRace && StandingPicture.Instance?.ShowRace(m_picture_ground, m_manager.Kind.LeadsToPage) == true);
        AskForNextStep(needs);
    }

    protected override void Setup()
    {
        // The road itself closes the others.
        if (m_untold_race is { raceCategory: not (RaceCategory.WORLD or RaceCategory.UGC_BATTLE) } race)
            TellLeftRace(race, "TEXT_ID_RACE_RESULT");
        else
            setup(false);
    }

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
        {
            manager.SelectFriendMatchRaceUniqueId = settings.RaceFriendUniqueId;
            manager.SelectFriendMatchRaceRoomCode = settings.RaceFriendRoomCode;
        }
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
