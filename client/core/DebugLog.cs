using System.Diagnostics;

namespace Tavrin.Client.Core;

/// <summary>Notes for development. Without the build switch a call and its arguments are not compiled at all.</summary>
public static class DebugLog
{
    private const string SWITCH = "DEVELOP_ROM";

    [Conditional(SWITCH)]
    public static void Log(string text) => Engine.Log.Info(text);

    [Conditional(SWITCH)]
    public static void Warning(string text) => Engine.Log.Warning(text);

    [Conditional(SWITCH)]
    public static void Error(string text) => Engine.Log.Error(text);

    [Conditional(SWITCH)]
    public static void RaceLog(string text) => Log("[Race]" + text);

    [Conditional(SWITCH)]
    public static void NetworkLog(string text) => Log("[Network]" + text);

    [Conditional(SWITCH)]
    public static void SystemLog(string text) => Log("[System]" + text);

    [Conditional(SWITCH)]
    public static void MenuLog(string text) => Log("[Menu]" + text);

    [Conditional(SWITCH)]
    public static void LotteryLog(string text) => Log("[Lottery]" + text);
}
