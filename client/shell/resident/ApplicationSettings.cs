namespace Tavrin.Client.Shell;

/// <summary>
/// Frame rate and fineness of the 3-D pictures. The window keeps its size: a resolution says how many lines a picture of full
/// height is drawn with.
/// </summary>
public static class ApplicationSettings
{
    public enum ResolutionH
    {
        VeryLow = 640,
        Low = 800,
        Middle = 960,
        High = 1120,
        VeryHigh = 1280,
        Default = 1280,
    }

    public enum Orientation
    {
        Portrait,
        PortraitUpsideDown,
        LandscapeLeft,
        LandscapeRight,
        AutoRotation,
    }

    public readonly record struct Resolution(int Width, int Height);

    /// <summary>A frame rate and a wanted resolution to come back to.</summary>
    public sealed record RestoreSettings(int FrameRate, int Height);

    private static int s_height,
        s_highest_height,
        s_wanted_height = (int)ResolutionH.Default;

    public static int NativeWidth => App.Current.Window.Width;
    public static int NativeHeight => App.Current.Window.Height;
    public static int CurrentTargetFPS => App.Current.Clock.TargetFrameRate;
    public static Resolution CurrentResolution =>
        s_height <= 0
            ? new Resolution(NativeWidth, NativeHeight)
            : new Resolution(NativeWidth * CurrentHeight / NativeHeight, CurrentHeight);
    public static Orientation CurrentOrientation { get; private set; }

    private static int CurrentHeight => s_height <= 0 ? NativeHeight : Math.Min(s_height, NativeHeight);

    public static void ApplyFPS(int frame_rate) => App.Current.Clock.TargetFrameRate = frame_rate;

    public static bool IsSupportResolution(int height) => height <= NativeHeight;

    /// <summary>The finest choice takes all lines that the window has.</summary>
    public static void ApplyResolutionH(int height)
    {
        (s_wanted_height, s_highest_height) = (height, HighestSupported());
        s_height = IsSupportResolution(height) ? height : s_highest_height;
        App.Current.Drawing.RenderScale = s_height < s_highest_height ? (float)s_height / NativeHeight : 1;
    }

    /// <summary>Another window has another number of lines.</summary>
    internal static void FollowWindow() => App.Current.Window.Resized += static () => ApplyResolutionH(s_wanted_height);

    private static int HighestSupported() =>
        Enum.GetValues<ResolutionH>()
            .Select(preset => (int)preset)
            .OrderDescending()
            .FirstOrDefault(IsSupportResolution, (int)ResolutionH.VeryLow);

    public static (int Current, int Highest) GetResolutionHInfo() => (CurrentHeight, Math.Min(s_highest_height, NativeHeight));

    public static IReadOnlyList<Resolution> GetSupportResolutions() =>
        [
            .. Enum.GetValues<ResolutionH>()
                .Select(preset => (int)preset)
                .Distinct()
                .Where(IsSupportResolution)
                .Select(height => new Resolution(NativeWidth * height / NativeHeight, height)),
        ];

    /// <summary>A window doesn't turn; screens may still ask what was wanted.</summary>
    public static void ApplyScreenOrientation(Orientation orientation) => CurrentOrientation = orientation;

    public static RestoreSettings Capture() => new(CurrentTargetFPS, s_wanted_height);

    public static void Restore(RestoreSettings? settings)
    {
        if (settings is null)
            return;
        ApplyFPS(settings.FrameRate);
        ApplyResolutionH(settings.Height);
    }
}

/// <summary>Start-up values, applied once by the first scene.</summary>
[SceneBehaviour]
public sealed class BootSettings : Component
{
    private const int FRAME_RATE_OF_MENUS = 30;
    private const string SHADER_PROPERTIES = "Race/Common/SerializeData/InitializeProperty";

    [CalledOnSceneInitializeEnd]
    private void OnBootSettings(SceneObject scene, object?[] args)
    {
        ApplicationSettings.ApplyFPS(FRAME_RATE_OF_MENUS);
        ApplicationSettings.ApplyResolutionH(LocalData.GetInstance()?.ResolutionHeight ?? (int)ApplicationSettings.ResolutionH.Default);
        ApplicationSettings.FollowWindow();
        ApplyShaderGlobal();
        Destroy(this);
    }

    /// <summary>Values that all shaders see; the title sets them again.</summary>
    public static void ApplyShaderGlobal() => InitializeShaderProperty.Load(SHADER_PROPERTIES)?.Apply();
}
