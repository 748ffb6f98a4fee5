namespace Tavrin.Client.Core;

/// <summary>Questions that only phones answer: a desktop has no such version, refuses no permission and has no page of settings for the
/// game.</summary>
public static class EnvironmentUtility
{
    public static int SDKVersion => 0;

    public static bool IsNeverAskAgain(string permission) => false;

    public static void JumpToAppSetting() { }
}
