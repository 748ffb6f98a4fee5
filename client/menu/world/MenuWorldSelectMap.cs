/*
 * Opens the screen of world maps and runs its life from the request to the way back. The static
 * ChangeScene methods pack their arguments into an Opening; Gather reads it, binds the manager and
 * waits for maps and items, and Setup then sorts and shows them. StartUnlockMap plays the
 * unlocking of new maps and ends in Then, which shows any closing dialog and leads on to the
 * wished map or to the last race's panel. Input stays locked from Setup until Then. The manager is
 * shared with the other world screens and carries the selection between them.
 */
using System.Collections;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectAutoPlay;
using static Tavrin.Protocol.Definitions.Button;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

/// <summary>The world's maps under three tabs, and above them what is on for a while.</summary>
[SceneBehaviour]
public sealed partial class MenuWorldSelectMap : MenuScreen, ILinkFollower
{
    public const string DefaultBannerName = "World_DefaultBanner",
        BUNDLE_WORLD = "Assets/Data/Bundle/xxxxx/Menu/World";
    private const int MUSIC = 40,
        REMINDER = 6;

    /// <summary>
    /// The numbers matter: they index m_obj_tab, the badges and the buttons' argument, and Num
    /// bounds the count of news. Normal is 0 and so the tab of an Opening that names none.
    /// </summary>
    public enum TabType
    {
        Invalid = -1,
        Normal,
        Event,
        Limited,
        Num,
    }

    public enum FacadeType
    {
        MenuWorldSelectMap,
        Num,
    }

    /// <summary>The way back here, as other screens carry it.</summary>
    public sealed class ParamInfo
    {
        /// <summary>
        /// A world type, not a TabType; ChangeScene turns it into a tab.
        /// </summary>
        public int SelectWorldType { get; set; }
        public MenuWorldManager? Manager { get; set; }
    }

    public sealed record Opening
    {
        public MenuWorldManager? Manager { get; init; }
        public TabType Tab { get; init; }

        /// <summary>Shown as they open.</summary>
        public List<int>? UnlockMaps { get; init; }

        /// <summary>How the races that ran by themselves have ended.</summary>
        public FinishType FinishType { get; init; } = FinishType.Invalid;

        /// <summary>Entered at once.</summary>
        public int MapId { get; init; }
        public int StageId { get; init; }
        public int Level { get; init; }
        public int ProgressNo { get; init; }
        public MenuWorldManager.PrevSceneInfo? PrevScene { get; init; }
    }

    private MenuWorldManager? m_manager;
    private TabType m_select_tab;
    /// <summary>
    /// What this opening asked for. Setup may strip the map from it, so later steps read this and
    /// not the argument of Gather.
    /// </summary>
    private Opening m_wish = new();
    private bool m_is_list_seen; // nobody sees it who is at once led on to a map

    protected override string StateIn => "CM_SceneFadeIn";

    public static SceneRequest? ChangeScene(
        MenuWorldManager? manager,
        List<int>? unlock_map_id_list,
        int select_world_type,
        FinishType autoplay_finish_type = FinishType.Invalid,
        int select_map_id = 0,
        int select_stage_id = 0,
        int select_level = 0,
        MenuWorldManager.PrevSceneInfo? prev_scene_info = null
    ) =>
        Open(
            new Opening
            {
                Manager = manager,
                UnlockMaps = unlock_map_id_list,
                Tab = ConvertWorldTypeToWorldTabType(select_world_type),
                FinishType = autoplay_finish_type,
                MapId = select_map_id,
                StageId = select_stage_id,
                Level = select_level,
                PrevScene = prev_scene_info,
            }
        );

    /// <summary>
    /// Without a param this opens the normal world, and Gather falls back on the manager's shared
    /// instance.
    /// </summary>
    public static SceneRequest? ChangeScene(ParamInfo? param) =>
        ChangeScene(param?.Manager, unlock_map_id_list: null, param?.SelectWorldType ?? WORLD_TYPE_NORMAL);

    /// <summary>
    /// Names no tab, so the list behind stands on Normal whichever map is wished for.
    /// </summary>
    public static SceneRequest? ChangeSceneWithProgressNo(
        MenuWorldManager? manager,
        int progress_no,
        int select_map_id,
        int select_stage_id
    ) =>
        Open(
            new Opening
            {
                Manager = manager,
                MapId = select_map_id,
                StageId = select_stage_id,
                ProgressNo = progress_no,
            }
        );

    private static SceneRequest? Open(Opening opening) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.WorldSelectMap, opening);

    public static MenuWorldSelectMap? GetFacade(FacadeType type = FacadeType.MenuWorldSelectMap) =>
        type == FacadeType.MenuWorldSelectMap ? SceneStock.GetSceneObject(SceneID.WorldSelectMap)?.FindFacade<MenuWorldSelectMap>() : null;

    public static TabType ConvertWorldTypeToWorldTabType(int world_type) =>
        world_type switch
        {
            WORLD_TYPE_NORMAL => TabType.Normal,
            WORLD_TYPE_EVENT => TabType.Event,
            WORLD_TYPE_RESTRICTED or WORLD_TYPE_CONTINUOUS_LIMITED => TabType.Limited,
            _ => TabType.Invalid,
        };

    public static TabType TabOf(Footer.SceneNameType link) =>
        link switch
        {
            Footer.SceneNameType.World => TabType.Normal,
            Footer.SceneNameType.WorldEvent => TabType.Event,
            Footer.SceneNameType.WorldLimited => TabType.Limited,
            _ => TabType.Invalid,
        };

    /// <summary>
    /// Not an exact inverse of ConvertWorldTypeToWorldTabType: a series goes to Limited and comes
    /// back as WORLD_TYPE_RESTRICTED. Both types share that tab, so the way back still finds it.
    /// </summary>
    private static int WorldTypeOf(TabType tab) =>
        tab switch
        {
            TabType.Event => WORLD_TYPE_EVENT,
            TabType.Limited => WORLD_TYPE_RESTRICTED,
            _ => WORLD_TYPE_NORMAL,
        };

    /// <summary>
    /// True only when the manager did change to an earlier scene; otherwise the base class is told
    /// that no way back was taken.
    /// </summary>
    protected override bool TakeWayBack() => m_manager?.ChangePrevScene() == true;

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager ?? MenuWorldManager.GetInstance();
        m_manager.SceneObject = m_scene_object;
        // Must be set before the back key and footer are arranged below, as both depend on it.
        m_manager.SelectPrevSceneInfo = opening.PrevScene;
        m_wish = opening;
        m_select_tab = opening.Tab;
        // Success is judged by whether a list exists, not by the request's own result, so a failed
        // request stops the opening only if there was no list before.
        needs.Answer((Action<bool> done) => m_manager.RequestWorldMapList(_ => done(m_manager.MapList is not null))); // an older list does
        UserDataHolder.ItemList.SynchronizeAllIfNeeds();
        // Holds the opening until the item synchronisation started above has ended.
        needs.Until(static () => !UserDataHolder.ItemList.IsSynchronizingAny());
        if (m_manager.SelectPrevSceneInfo is not null)
            MakeRoomForBackKey();
        needs.Footer(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.GrandPrix)
            {
                on_back = m_manager.SelectPrevSceneInfo is null ? null : OnClickedButtonClose,
                flag_esc_home = true,
            }
        );
    }

    protected override void Setup()
    {
        // A locked tab falls back to Normal, and the wish for a map goes with it, or Then would
        // still lead into a map behind the lock. Unlocked maps and the finish type stay.
        if (IsLocked(m_select_tab))
        {
            m_select_tab = TabType.Normal;
            m_wish = m_wish with { MapId = 0, StageId = 0, Level = 0, ProgressNo = 0 };
        }
        ShowMaps();
        // Comes after the wish may have been stripped, since LeadsToMap reads it. If the map turns
        // out to be closed, SelectMap starts the music instead.
        if (!LeadsToMap)
            SoundUtility.PlayBGM(MUSIC);
        // Then releases this lock, and StartUnlockMap gets there even when there is nothing to
        // unlock.
        Lock(true);
        StartRoutine(StartUnlockMap(m_wish.UnlockMaps, () => Then(m_wish)));
        MenuReminderManager.CountUpReminderCache(REMINDER);
    }

    /// <summary>Whoever is at once led on to a map's stages hears only its music.</summary>
    private bool LeadsToMap =>
        m_wish is { MapId: >= 1, UnlockMaps: null or { Count: 0 } }
        && m_manager!.MapList?.Find(map => map.raceWorldMapId == m_wish.MapId)
            is { worldType: not (WORLD_TYPE_RESTRICTED or WORLD_TYPE_CONTINUOUS_LIMITED) };

    private void ShowMaps()
    {
        long now = TimeUtility.GetNowUnixTime();
        // Sorts the manager's own list in place, before SetupScroll copies it. The time is read
        // once, because a clock moving on during the sort could make Compare contradict itself.
        m_manager!.MapList?.Sort((a, b) => Compare(a, b, now));
        SetupScroll();
        SetupBanner();
        UpdateView();
        m_manager.SetupLocalBadge();
    }

    /// <summary>Errands and fairs come and go, and the day's entries are there again.</summary>
    protected override void OnNewHour() =>
        Fetch(
            needs => needs.Answer((Action<bool> done) => m_manager!.RequestWorldMapList(done)),
            () =>
            {
                // Read before ShowMaps, which puts the list back to its starting position.
                float place = m_scroll.ScrollPos;
                // Stages fetched earlier may be out of date by now, so the next tap on a limited
                // map requests them again.
                m_stage_list_cache.Clear();
                m_continuous_stage_list_cache.Clear();
                ShowMaps();
                m_scroll.ScrollPos = place;
                m_manager!.OnDayShown();
            }
        );

    /// <summary>Says so when the tab isn't open to the player yet.</summary>
    private static bool IsLocked(TabType tab) =>
        tab switch
        {
            TabType.Event => MenuTutorialManager.OnClickedButtonLock(WORLD_TAB_EVENT),
            TabType.Limited => MenuTutorialManager.OnClickedButtonLock(WORLD_TAB_LIMITED),
            _ => false,
        };

    /// <summary>Results to look at first, finished events last.</summary>
    internal static int Compare(RaceWorldMap a, RaceWorldMap b, long now)
    {
        // Three keys in turn: a waiting result, then whether the event is over, then orderId. Each
        // later key counts only when the ones before are equal.
        bool has_result = MenuWorldManager.IsCanConfirmTimeAttackResult(a, now),
            is_over = IsOver(a);
        if (has_result != MenuWorldManager.IsCanConfirmTimeAttackResult(b, now))
            return has_result ? -1 : 1;
        if (is_over != IsOver(b))
            return is_over ? 1 : -1;
        // Higher orderId first: with 3 for a and 7 for b the result is positive, which puts a
        // behind b.
        return b.orderId.CompareTo(a.orderId);

        // A map without time attack data is not over. The aggregation must have closed before now;
        // the closing second itself doesn't count.
        bool IsOver(RaceWorldMap map) => MenuWorldManager.GetTimeAttackData(map) is { } attack && attack.aggregateClosedAt < now;
    }

    /// <summary>An arrow on the list's template would be hidden with it.</summary>
    private const int FRAMES_TO_MAKE_LINES = 3;

    /// <summary>
    /// The last step of the opening, called by StartUnlockMap. It starts the tutorial and,
    /// independently, the chain of dialog, day check and entry into a map.
    /// </summary>
    private void Then(Opening wish)
    {
        Lock(false);
        // When maps were unlocked and the beginner mission check answers true, everything below is
        // left out, the tutorial and the wished map included.
        if (wish.UnlockMaps is { Count: > 0 } && MenuMissionTop.CheckBeginnerMissionClear())
            return;
        MenuUtility.WaitCount(FRAMES_TO_MAKE_LINES, () =>
        {
            // The screen may have gone during the wait. The delay gives the list time to make its
            // plates, one of which the tutorial may point at.
            if (!IsDestroyed)
                ExecuteTutorial();
        });
        InstantiateFinishTypeDialog(wish.FinishType, () => m_manager!.CheckDayChange(is_changed =>
            {
                // After a change of day the wish is dropped, and so is one whose screen was closed
                // while the dialog stood.
                if (is_changed || IsDestroyed)
                    return;
                if (wish.MapId >= 1)
                    OnSelectMap(wish.MapId, wish.StageId, wish.Level, wish.ProgressNo);
                else
                    SetupLimited();
                // Set last on purpose: OnSelectMap above can run SelectMap at once, which must
                // still find it false.
                m_is_list_seen = true;
            }));
    }

    /// <summary>
    /// Tells the tutorial which object belongs to a button id. For WORLD_MAP_TOP that is the first
    /// plate now active; null means there is nothing here to point at.
    /// </summary>
    private void ExecuteTutorial() =>
        MenuTutorialManager.executeTutorial(button_id =>
            button_id switch
            {
                WORLD_TAB_LIMITED => m_obj_tab.ElementAtOrDefault((int)TabType.Limited),
                WORLD_TAB_EVENT => m_obj_tab.ElementAtOrDefault((int)TabType.Event),
                WORLD_MAP_TOP => Plates.FirstOrDefault()?.GetButtonObject(button_id),
                _ => null,
            }
        );

    // Maps that have just opened

    private IEnumerator StartUnlockMap(List<int>? unlock_map_id_list, Action on_finished)
    {
        // Only maps on the selected tab can be shown unlocking. With 5 and 8 unlocked and only 8
        // on this tab, 8 alone is played.
        List<int> shown = [.. (unlock_map_id_list ?? []).Where(id => MapsOnTab.Any(map => map.raceWorldMapId == id))];
        if (shown.Count > 0)
        {
            yield return null;
            yield return null; // the list makes its lines
            m_scroll.ScrollPos = 1;
            // The list needs another frame to place its plates after the scroll, before they are
            // looked up.
            yield return null;
            // The locks go on before the wait for the fade-in, so that the new maps appear closed
            // and can then be seen to open.
            foreach (int id in shown)
                GetMapPlate(id)?.SetActiveLock(true);
            bool is_over = false;
            // WaitAnimation and the plates report through callbacks; the flags turn these into
            // something the routine can poll frame by frame.
            MenuUtility.WaitAnimation(m_animator, "CM_SceneFadeIn", layer_index: 0, () => is_over = true, flag_wait_start: false);
            while (!is_over)
                yield return null;
            // One map after the other: each animation has to report its end before the next
            // begins. Plates are looked up again, since the lines may have been reused meanwhile.
            foreach (int id in shown)
            {
                if (GetMapPlate(id) is not { } plate)
                    continue; // out of sight: it simply is there
                bool has_ended = false;
                plate.StartAnimationUnlock(() => has_ended = true);
                while (!has_ended)
                    yield return null;
            }
        }
        // Reached on both paths; with nothing to show, no frame is spent before it.
        on_finished();
    }

    /// <summary>
    /// The tutorial that ExecuteTutorial starts may have left an arrow, which goes with the screen.
    /// </summary>
    protected override void OnDestroyed() => MenuTutorialManager.DestoryArrow();

    /// <summary>Links between maps need no other screen.</summary>
    public bool FollowLink(Footer.SceneNameType type, int param1, int param2, int param3)
    {
        // Links to other places give Invalid, and the false below tells the caller that nothing
        // was done here.
        TabType tab = TabOf(type);
        if (tab == TabType.Invalid)
            return false;
        OnClickedButtonTab((int)tab);
        // The parameters are map, stage and level in that order; the last 0 means no progress
        // number. Without a map id the link only changes the tab.
        if (param1 > 0)
            OnSelectMap(param1, param2, param3, 0);
        return true;
    }

    public void OnClickedButtonHelp()
    {
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.VelkrWorld);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    /// <summary>
    /// Serves as the footer's back button too, which Gather sets only when there is an earlier
    /// scene to return to.
    /// </summary>
    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        m_manager?.ChangePrevScene();
    }
}
