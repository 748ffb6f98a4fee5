/*
 * Shows cups from the manager's lists as plates, on one screen for cups entered or held and on
 * another for the history. The base class builds the plates and handles taps; each subclass names
 * its list, the request that fills it and the kind of plate. Cups reads the manager afresh at each
 * use, so calling ShowCups again after the list has changed is enough to renew the screen. A plate
 * leads to the cup's own screen or to a dialog with its details.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUserCupManager;
using static Tavrin.Client.Menu.UserCupRaceInfoPlate;

namespace Tavrin.Client.Menu;

/// <summary>Cups of the player's own, a plate each.</summary>
public abstract class MenuUserCupRaceList : UserCupScreen
{
    [SceneData]
    private protected RectTransform m_content = null!;

    [SceneData]
    private protected GameObject m_obj_no_data = null!;

    /// <summary>
    /// Looked up from the content's parents at each use; the content must lie inside a ScrollView.
    /// </summary>
    private ScrollView List => m_content.GetComponentInParent<ScrollView>()!;
    private protected abstract List<MinimumUserCup>? Cups { get; }
    private protected override Footer.ChangeSelectInfo FooterInfo => BackTo(m_manager.LeaveList);
    private protected abstract void AddPlate(MinimumUserCup cup, ArgBase plate);

    /// <summary>
    /// Goes straight to the cups' first screen, whereas the footer's LeaveList tries the manager's
    /// WayBack and the station first.
    /// </summary>
    protected override bool TakeWayBack() => MenuUserCupTop.ChangeScene(m_manager) is not null;

    protected override void Setup()
    {
        Show();
        ShowCups();
        // Comes after ShowCups, since a place in the list means something only once its plates are
        // there.
        TakePlace(List);
    }

    private protected virtual void ShowCups()
    {
        // The old plates go first, so that a repeated call doesn't show cups twice.
        m_content.GameObject.RemoveChildren();
        foreach (MinimumUserCup cup in Cups ?? [])
            AddPlate(
                cup,
                ArgBase.Of(cup, () => Open(cup), () => openRaceInfo(cup)) with
                {
                    BalloonImageName = cup.isAbleReceiveReward ? Balloon.BalloonImageNameCupResult : null,
                    Parent = m_content,
                }
            );
        // A list that is null counts as empty here, as in the loop above.
        m_obj_no_data.SetActive(Cups is not { Count: > 0 });
    }

    private void Open(MinimumUserCup cup)
    {
        // The place must be noted before the scene changes, while the list still stands where the
        // player left it.
        KeepPlace(List);
        MenuUserCupEntryTop.ChangeScene(m_manager, cup.userCupId);
    }

    /// <summary>
    /// The list holds only MinimumUserCup, and the dialog takes a full UserCup, so that is fetched
    /// first.
    /// </summary>
    private void openRaceInfo(MinimumUserCup cup) => m_scene_object.Send(Api.UserCupGet, new() { userCupId = cup.userCupId }, answer =>
        {
            // The screen may be gone by the time the answer comes, and a failed request brings no
            // cup; neither opens a dialog.
            if (this != null && answer?.userCup is { } full)
                OpenUserCupRaceInfoDialog(full);
        });
}

/// <summary>Entered or held, with what comes next in each.</summary>
[SceneBehaviour]
public sealed class MenuUserCupEntryRaceList : MenuUserCupRaceList
{
    private protected override List<MinimumUserCup>? Cups => m_manager.UserCupListEntry;

    public static SceneRequest? ChangeScene(MenuUserCupManager? manager) => Change(SceneID.UserCupEntryRaceList, manager);

    private protected override void Ask(Needs needs) => needs.Answer(m_manager.RequestUserCupEntryList);

    /// <summary>Who waits here for a race sees the round close, and then that it has been run.</summary>
    protected override void OnUpdate() => FollowOwnCups(ShowCups);

    private protected override void ShowCups()
    {
        base.ShowCups();
        // A cup that the player holds without having entered it doesn't count, so a list of only
        // such cups gets the text for ended ones, as does an empty list.
        bool has_rounds = Cups?.Exists(static cup => cup.isEntryTournament && !cup.IsFinished()) == true;
        GetComponentInChildren<ListKeeper>(includeInactive: true)
            ?.Say(has_rounds ? "TEXT_ID_UI_KEEPER_OWN_CUPS" : "TEXT_ID_UI_KEEPER_ENDED_CUPS");
    }

    private protected override void AddPlate(MinimumUserCup cup, ArgBase plate)
    {
        // The balloon for a waiting prize, set in ShowCups, takes precedence. With round 3 running
        // and confirmedRound 1, the last round run is 2, so the result balloon appears if there is
        // no prize.
        if (cup.IsUnconfirmedRound())
            plate = plate with { BalloonImageName = plate.BalloonImageName ?? Balloon.BalloonImageNameRaceResult };
        (ScheduleType type, long at) = NextOf(cup);
        UserCupRaceInfoPlate.Instantiate(new ArgEntry(plate, type, at, cup.isOwner, StatusOf(cup)));
    }

    /// <summary>
    /// The order of the arms decides. Finished cups go first, whatever else holds; an owner whose
    /// plan bars him is caught before Entry_Open would invite him. Past the fourth arm the player
    /// is in the cup, so entry phases give Entry_Accept and the statuses 200, 250 and 300 give
    /// Entry_Done.
    /// </summary>
    private static StatusType StatusOf(MinimumUserCup cup) =>
        (CupStatus)cup.status switch
        {
            _ when cup.IsFinished() => StatusType.Cup_Finished,
            CupStatus.TournamentEntry when cup is { isOwner: true, plan.isAllowOwnerEntry: false } => StatusType.Entry_Impossible,
            CupStatus.TournamentEntry when !cup.isEntryTournament => StatusType.Entry_Open,
            _ when !cup.isEntryTournament => StatusType.Entry_Impossible,
            CupStatus.TournamentEntry or CupStatus.RaceEntry => StatusType.Entry_Accept,
            _ => StatusType.Entry_Done,
        };
}

/// <summary>Those that are over, the latest first.</summary>
[SceneBehaviour]
public sealed class MenuUserCupHistoryRaceList : MenuUserCupRaceList
{
    private protected override List<MinimumUserCup>? Cups => m_manager.UserCupListHistory;

    public static SceneRequest? ChangeScene(MenuUserCupManager? manager) => Change(SceneID.UserCupHistoryRaceList, manager);

    /// <summary>
    /// The manager sorts the answer by endAt before storing it, so the plates are made in list
    /// order.
    /// </summary>
    private protected override void Ask(Needs needs) => needs.Answer(m_manager.RequestUserCupHistoryList);

    /// <summary>
    /// No balloon for unseen races is added here; one for a waiting prize still comes with the
    /// plate.
    /// </summary>
    private protected override void AddPlate(MinimumUserCup cup, ArgBase plate) =>
        UserCupRaceInfoPlate.Instantiate(new ArgHistory(plate, cup.isOwner, cup.endAt, cup.myRank));
}
