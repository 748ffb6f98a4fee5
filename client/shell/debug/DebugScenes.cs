/*
 * Adds groups of buttons to DebugLauncher once its scene has been initialized, in a posted step.
 * Scenes are filtered by IsOffered and sorted into groups by KindOf, and a click on one goes to
 * Open, which uses the same test for a screen to choose how the scene comes in. The other buttons
 * start account routines on this component, switch aids for watching, or raise a chosen exception
 * type through ExceptionBoardHolder.
 */
using System.Collections;

namespace Tavrin.Client.Shell;

/// <summary>Fills the development launcher: all scenes that are built, by what they are, an account for them, and errors to come back
/// from.</summary>
[SceneBehaviour]
public sealed class DebugScenes : Component
{
    [SceneData]
    private GameObject m_frame_rate = null!;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        // The event comes before others can reach this scene through the manager's table.
        App.Current.MainThread.Post(() =>
        {
            if (DebugLauncher.AddGroup("Account") is { } account)
            {
                account.AddItem("Log in", () => Run(DebugAccount.LogIn()));
                account.AddItem("New account", () => Run(DebugAccount.StartAnew()));
            }
            if (DebugLauncher.AddGroup("Watch") is { } watch)
            {
                watch.AddItem("Frame rate", ToggleFrameRate);
                // The value of the assignment is also the answer to the launcher: switching on
                // gives true and closes the panel, switching off gives false and leaves it open.
                watch.AddItem("Marked fields", () => FieldWatcher.IsWatch = !FieldWatcher.IsWatch);
                watch.AddItem("Where messages come from", () => Log.HasTraces = !Log.HasTraces);
            }
            // Sorted by the text of the key, which puts "Beside a screen" first, then "Over a
            // screen", then "Screens".
            foreach (IGrouping<string, SceneID> group in SceneStock.SCENE_IDS.Where(IsOffered).GroupBy(KindOf).OrderBy(g => g.Key))
            {
                // Leaves the whole step, so the error buttons are not added either.
                if (DebugLauncher.AddGroup(group.Key) is not { } buttons)
                    return;
                foreach (SceneID id in group)
                    buttons.AddItem($"{(int)id} {id}", () => Open(id));
            }
            if (DebugLauncher.AddGroup("Errors") is not { } errors)
                return;
            foreach (ExceptionBoard.ExceptionType type in Enum.GetValues<ExceptionBoard.ExceptionType>())
                if (type != ExceptionBoard.ExceptionType.None)
                    errors.AddItem(type.ToString(), () => Post(type));
        });
    }

    private bool ToggleFrameRate()
    {
        m_frame_rate.SetActive(!m_frame_rate.ActiveSelf);
        return true;
    }

    /// <summary>
    /// Answers at once, so the panel closes while the work goes on as a routine of this component.
    /// </summary>
    private bool Run(IEnumerator work)
    {
        StartRoutine(work);
        return true;
    }

    /// <summary>
    /// Boot, resident, fader and launcher scenes are left out by name; any other must have an asset
    /// under "Scenes/".
    /// </summary>
    private static bool IsOffered(SceneID id) =>
        id is not (SceneID.Boot or SceneID.Resident or SceneID.FaderScene or SceneID.DebugLauncher)
        && App.Current.Assets.Exists("Scenes/" + id);

    public static bool IsScreen(SceneID id) => IsOffered(id) && SceneStock.GetSceneManifest(id) is { } manifest && IsScreen(manifest);

    /// <summary>
    /// A scene that can be active but carries the Home tag is not a screen: KindOf lists it under
    /// "Over a screen".
    /// </summary>
    private static bool IsScreen(SceneManifest manifest) =>
        manifest.EnabledActiveScene && !manifest.HasCategoryTag(SceneCategoryTagDefines.Home);

    /// <summary>
    /// The order of the cases matters: the second also fits every screen, so screens must be taken
    /// out first. A scene without a manifest falls to the last.
    /// </summary>
    private static string KindOf(SceneID id) =>
        SceneStock.GetSceneManifest(id) switch
        {
            { } screen when IsScreen(screen) => "Screens",
            { EnabledActiveScene: true } => "Over a screen",
            _ => "Beside a screen",
        };

    private static bool Post(ExceptionBoard.ExceptionType type)
    {
        ExceptionBoardHolder.NotifyException(type);
        return true;
    }

    /// <summary>A screen replaces the one that stands; everything else is laid over it or put beside it.</summary>
    public static bool Open(SceneID id)
    {
        // Without an active scene or a manifest nothing is opened, and false keeps the panel on
        // show.
        if (SceneStock.GetActiveSceneObject() is not { } active || SceneStock.GetSceneManifest(id) is not { } manifest)
            return false;
        if (IsScreen(manifest))
            active.ChangeScene(id);
        else if (manifest.EnabledActiveScene)
            active.OpenScene(id);
        else
            active.AddScene(id);
        return true;
    }
}
