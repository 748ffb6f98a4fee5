/*
 * Passes milestones of the player's progress to two optional services, one for attribution and one
 * for analytics. TrackingWrapper checks a threshold, a mark in LocalData or both, and then calls
 * the bridges; where a mark exists, it is set and saved afterwards. A bridge without a Service
 * drops the call silently. Some milestones have a different name in each bridge, so the names have
 * to be kept apart.
 */
namespace Tavrin.Client.Shell;

/// <summary>A service that hears of milestones: which advertisement brought the player, or how far players come.</summary>
public interface IMilestoneService
{
    void SetUserId(string user_id);
    void Report(string milestone);
}

/// <summary>Tells where players come from. This build names no service, so nothing is reported.</summary>
public static class AttributionBridge
{
    private const int AUTHORIZED = 3;

    /// <summary>Set by a build that has one.</summary>
    public static IMilestoneService? Service { get; set; }

    public static void Initialize() { }

    public static void SendUserCreated(uint user_id) => Service?.SetUserId(user_id.ToString());

    public static void SendClearedTutorial() => Send("tutorial_cleared");

    public static void SendGrandPrixClassA1() => Send("gp_class_a1");

    public static void SendEvolution7() => Send("evolution_7");

    public static void SendLevelUpOver50() => Send("level_up_over_50");

    /// <summary>
    /// Answers before the method returns, so on_completed can't count on anything the caller does
    /// after this call.
    /// </summary>
    public static void RequestTrackingAuthorization(Action<int> on_completed) => on_completed(AUTHORIZED);

    public static string GetIdfa() => RomData.AdvertisementId;

    private static void Send(string milestone)
    {
        if (Service is null)
            return;
        // The service learns who the player is before it hears of the milestone. Without an
        // account record the ID is "0".
        Service.SetUserId((HTTPQueue.GetAccountRecord()?.ID ?? 0).ToString());
        Service.Report(milestone);
    }
}

/// <summary>Tells how far players come. This build names no service.</summary>
public static class AnalyticsBridge
{
    public static IMilestoneService? Service { get; set; }

    public static void SetUserId(string user_id) => Service?.SetUserId(user_id);

    public static void SendClearedTutorial() => Service?.Report("tutorial_complete");

    public static void SendGrandPrixClassA1() => Service?.Report("gp_class_a1");

    public static void SendEvolution7() => Service?.Report("item_evolution_7");

    public static void SendLevelUpOver50() => Service?.Report("level_up_50");
}

/// <summary>Decides when a milestone is reported; most only once an installation.</summary>
public static class TrackingWrapper
{
    private const int CLASS_A1 = 600,
        RARITY_7 = 7,
        LEVEL_50 = 50;

    public static void ClearedTutorial()
    {
        // Each bridge has its own mark, so a player with only one of them set still gets the other
        // report. Without settings nothing is sent.
        if (
            LocalData.GetInstance() is not { } settings
            || settings is { IsTutorialClearedAttributionSend: true, IsTutorialClearedAnalyticsSend: true }
        )
            return;
        if (!settings.IsTutorialClearedAttributionSend)
            AttributionBridge.SendClearedTutorial();
        if (!settings.IsTutorialClearedAnalyticsSend)
            AnalyticsBridge.SendClearedTutorial();
        settings.IsTutorialClearedAttributionSend = settings.IsTutorialClearedAnalyticsSend = true;
        LocalData.Save();
    }

    public static void GrandPrixClass(int class_level)
    {
        // The pattern fails on missing settings as well as on a set mark. Class 599 stops here,
        // 600 is reported, and a later 700 stops at the mark.
        if (class_level < CLASS_A1 || LocalData.GetInstance() is not { IsGrandPrixA1Send: false } settings)
            return;
        AttributionBridge.SendGrandPrixClassA1();
        AnalyticsBridge.SendGrandPrixClassA1();
        settings.IsGrandPrixA1Send = true;
        LocalData.Save();
    }

    public static void Evolution(int rarity)
    {
        if (rarity < RARITY_7 || LocalData.GetInstance() is not { IsEvolution7Send: false } settings)
            return;
        AttributionBridge.SendEvolution7();
        AnalyticsBridge.SendEvolution7();
        settings.IsEvolution7Send = true;
        LocalData.Save();
    }

    /// <summary>
    /// Keeps no mark: 49 reports nothing, but 50 and then 51 report twice, so the caller decides
    /// how often it is told.
    /// </summary>
    public static void LevelUp(int level)
    {
        if (level < LEVEL_50)
            return;
        AttributionBridge.SendLevelUpOver50();
        AnalyticsBridge.SendLevelUpOver50();
    }
}
