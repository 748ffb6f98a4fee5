using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>
/// Lessons of the menus. Their steps are rows of a table; which are still to come, the server knows. A screen asks when it is ready,
/// points at the button that it is told and says so; the next step waits for the screen that it belongs to.
/// </summary>
public sealed partial class MenuTutorialManager
{
    private static MenuTutorialManager? m_instance;

    private bool m_flag_request;

    /// <summary>The lesson in progress; 0 = none.</summary>
    public int ActiveTutorialId { get; set; }

    /// <summary>The row that comes next.</summary>
    public int ActiveDataId { get; set; }
    public GameObject? ArrowObj { get; private set; }
    public GameObject? TouchCoverObj { get; private set; }

    public static MenuTutorialManager GetInstance() => m_instance ??= new MenuTutorialManager();

    public static int GetActiveTutorialId() => GetInstance().ActiveTutorialId;

    private static ApiTavrinResponseUserInfo? Player => UserDataHolder.UserInfo is { HasBody: true } info ? info.Body : null;
    private static IEnumerable<TutorialMaster> Rows => MasterDataHolder.Tutorial?.Rows ?? [];

    /// <summary>False while nothing is known of the player.</summary>
    public static bool CheckClear(int tutorial_id) => Player is { } player && player.notClearTutorialIdList?.Contains(tutorial_id) != true;

    public static bool CheckBeginner() => !CheckClear(Definitions.Tutorial.ALL_FUNCTION_RELEASE_TUTORIAL_ID);

    /// <summary>So that a lesson isn't offered again before the player's data comes anew.</summary>
    public static void ClearUserInfoFlag(int tutorial_id) => Player?.notClearTutorialIdList?.Remove(tutorial_id);

    public static void ResetTutorial()
    {
        UserDataHolder.UserInfo.SetDirty();
        MenuTutorialManager own = GetInstance();
        own.ActiveTutorialId = 0;
        own.ActiveDataId = 0;
        own.m_flag_request = false; // an answer may have been dropped with its screen
        DestoryArrow();
        DestoryTouchCover();
    }

    /// <summary>The player is back on a screen without the deed that the lesson waits for: the way there is shown again. False when
    /// nothing of it was shown here.</summary>
    public static bool ShowWayAgain(string scene_name)
    {
        MenuTutorialManager own = GetInstance();
        if (
            Rows.FirstOrDefault(row => row.tutorialId == own.ActiveTutorialId && row.startScene == scene_name && row.buttonId > 0)
                is not { } first
            || first.id >= own.ActiveDataId
        )
            return false;
        own.ActiveDataId = first.id;
        return true;
    }

    /// <summary>The player came past the screens through which the lesson leads, and it goes on here. False when it waits for this one
    /// or is beyond it.</summary>
    public static bool SkipTo(string scene_name)
    {
        MenuTutorialManager own = GetInstance();
        if (
            Rows.FirstOrDefault(row => row.tutorialId == own.ActiveTutorialId && row.startScene == scene_name) is not { } first
            || first.id <= own.ActiveDataId
        )
            return false;
        own.ActiveDataId = first.id;
        return true;
    }

    /// <summary>What a lesson leads to has been done, maybe by another way: only its last words on this screen are left.</summary>
    public static void SkipToLastWords(int tutorial_id, string scene_name)
    {
        MenuTutorialManager own = GetInstance();
        int next = own.ActiveTutorialId > 0 ? own.ActiveTutorialId : Player?.notClearTutorialIdList?.DefaultIfEmpty().Min() ?? 0;
        if (
            next == tutorial_id
            && Rows.LastOrDefault(row => row.tutorialId == tutorial_id && row.startScene == scene_name && !string.IsNullOrEmpty(row.textId))
                is { } last
            && own.ActiveDataId < last.id
        )
        {
            own.ActiveTutorialId = tutorial_id;
            own.ActiveDataId = last.id;
        }
    }

    /// <summary>A lesson that was left half way waits for a screen that may never come. At home it begins anew.</summary>
    public static void BeginAgainAtHome()
    {
        MenuTutorialManager own = GetInstance();
        if (own.m_flag_request || own.ActiveTutorialId <= 0 || GetTutorialMaster(own.ActiveDataId) is { startScene: "pitbox" })
            return;
        own.ActiveTutorialId = 0;
        own.ActiveDataId = 0;
    }

    /// <summary>Has the lesson ended by the server when its last step was shown; nothing happens before that.</summary>
    public static void ClearTutorial(Action<bool>? on_finished) =>
        GetInstance()
            .clearTutorial(
                is_cleared =>
                {
                    if (!is_cleared)
                        ResetTutorial();
                    on_finished.SafeInvoke(is_cleared);
                },
                is_forced: false
            );

    /// <summary>Whatever steps are left.</summary>
    public static void ForciblyClearTutorial() => GetInstance().clearTutorial(on_finished: null, is_forced: true);

    /// <summary>For screens that go on by themselves: neither ids nor rewards are touched.</summary>
    /// <param name="tells_refusal">The caller does: no window says that the server refuses.</param>
    public static void RequestClear(Action<bool, List<SimpleItem>?>? on_recieved, bool tells_refusal = false) =>
        GetInstance()
            .requestClear(
                (is_cleared, rewards) =>
                {
                    foreach (SimpleItem reward in rewards ?? [])
                        MenuUtility.SetDirty(reward.itemId);
                    on_recieved?.Invoke(is_cleared, rewards);
                },
                tells_refusal
            );

    private void clearTutorial(Action<bool>? on_finished, bool is_forced)
    {
        if (ActiveTutorialId <= 0 || !is_forced && GetTutorialMaster(ActiveDataId)?.tutorialId == ActiveTutorialId)
            return;
        requestClear(
            (is_cleared, rewards) =>
            {
                ActiveTutorialId = 0;
                ActiveDataId = 0;
                foreach (SimpleItem reward in rewards ?? [])
                    MenuUtility.SetDirty(reward.itemId);
                if (rewards is not { Count: > 0 })
                    on_finished?.Invoke(is_cleared);
                else
                    MenuUtility.InstantiateConfirmItemList(
                        "TEXT_ID_GAIN_PARTS",
                        [.. rewards],
                        "TEXT_ID_OK",
                        () => on_finished?.Invoke(true),
                        text_close: "",
                        on_close: null,
                        SelectDialog.DialogType.Reward
                    );
            }
        );
    }

    private void requestClear(Action<bool, List<SimpleItem>?>? on_received, bool is_told_by_caller = false)
    {
        if (m_flag_request || ActiveTutorialId <= 0 || SceneStock.GetActiveSceneObject() is not { } scene)
            return;
        m_flag_request = true;
        int id = ActiveTutorialId;
        HTTPConnection call = scene.HTTPRequest(Api.TutorialClear, new() { tutorialId = id });
        call.OnSuccess.AddListener(answer =>
        {
            m_flag_request = false;
            ClearUserInfoFlag(id);
            on_received?.Invoke(true, (answer.Response as ApiTavrinResponseTutorialClear)?.addItemList);
        });
        call.OnError.AddListener(failed =>
        {
            m_flag_request = false;
            failed.IsToldByCaller = is_told_by_caller;
            on_received?.Invoke(false, null);
        });
    }
}
