/*
 * Gathers constants of the build, a version number computed from three of them at compile time,
 * and a few values about the device. The only state that can change is AdvertisementId, which its
 * request method sets to the default again. The two icon methods pass the call on to the platform
 * bridge.
 */
using System.Runtime.InteropServices;
using System.Text.RegularExpressions;

namespace Tavrin.Client.GameData;

/// <summary>Facts about this build and this device.</summary>
public static partial class RomData
{
    public const int MajorVersion = 1;
    public const int ApplicationVersion = 17;
    public const int PatchVersion = 2;
    public const int ApplicationRevision = 43318;
    public const int SubmitVersion = 560;
    /// <summary>
    /// The offsets give each part its own digits: 1, 17 and 2 make 10,001,702. The patch must stay
    /// below 100 and the application version below 100,000, or they run into the next part.
    /// </summary>
    public const int SEND_SERVER_VERSION_OFFSET_MAJOR = 10_000_000;
    public const int SEND_SERVER_VERSION_OFFSET_APPLICATION = 100;

    /// <summary>The version that every request names.</summary>
    public const int SendServerFormatRomVersion =
        MajorVersion * SEND_SERVER_VERSION_OFFSET_MAJOR + ApplicationVersion * SEND_SERVER_VERSION_OFFSET_APPLICATION + PatchVersion;
    public const string PlatformString = "android";
    public const int PlatformID = 3;
    public const int RegionID = 1;
    public const int Language = 1;
    public const string DEFAULT_USER_IDENTIFIER = "0";
    public const string DEFAULT_AD_IDENTIFIER = "00000000-0000-0000-0000-000000000000";

    /// <summary>A desktop gives applications no id of the device.</summary>
    public static string UserIdentifierEachPlatform => DEFAULT_USER_IDENTIFIER;
    /// <summary>
    /// Takes the first dotted number from the system's description, and is empty if there is none.
    /// </summary>
    public static string OperationSystemVersion => VersionNumber().Match(RuntimeInformation.OSDescription).Value;
    public static string AdvertisementId { get; private set; } = DEFAULT_AD_IDENTIFIER;

    /// <summary>A desktop has no advertising id, which counts as tracking switched off.</summary>
    public static void RequestGetAdvertisementId() => AdvertisementId = DEFAULT_AD_IDENTIFIER;

    /// <summary>
    /// Without a bridge this does nothing, and the same holds for the alternate icon.
    /// </summary>
    public static void SetDefaultApplicationIcon() => AndroidPluginBridge.Bridge?.SetDefaultIcon();

    public static void SetAlternateApplicationIcon() => AndroidPluginBridge.Bridge?.SetAlternateIcon();

    [GeneratedRegex(@"(\d+\.)+\d")]
    private static partial Regex VersionNumber();
}
