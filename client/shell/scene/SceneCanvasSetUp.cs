/*
 * Readies a loaded scene for the screen. Run fits its canvases to the window, gives the scene's
 * canvas the shared camera, chooses by BackgroundKind what lies behind it, and drops the scene's
 * own camera. Both backgrounds are built on a separator, a prefab copy kept as the canvas's first
 * child, and its presence there tells a later run that the work is done. A blurred background ends
 * in a callback, so the canvas may still be hidden when Run returns.
 */
namespace Tavrin.Client.Shell;

/// <summary>Prepares a scene's canvas: camera, fit to the window, and what lies behind it.</summary>
internal static class SceneCanvasSetUp
{
    private const string SEPARATOR_PATH = "Scene/SceneSeparator";

    public static void Run(SceneObject scene, Camera? shared_camera)
    {
        Canvas? canvas = scene.SceneCanvas.OrNull();
        Fit(scene);
        // The resident scene is fitted like the others but keeps its own camera and gets no
        // background.
        if (scene.SceneID == SceneID.Resident)
            return;
        if (canvas is not null)
        {
            canvas.Camera = shared_camera;
            switch (scene.BackgroundKind)
            {
                case SceneManifest.BackgroundKind.MenuBackground:
                    PutMenuBackground(canvas);
                    break;
                case SceneManifest.BackgroundKind.Blur:
                    PutBlurredScreen(scene, canvas);
                    break;
                default:
                    canvas.Enabled = true;
                    break;
            }
        }
        if (!scene.CanvasCamera.IsAlive())
            return;
        // Clearing the field as well keeps later null checks from finding a destroyed camera.
        EngineObject.Destroy(scene.CanvasCamera.GameObject);
        scene.CanvasCamera = null;
    }

    /// <summary>Fits all canvases of a scene to the window.</summary>
    public static void Fit(SceneObject scene)
    {
        // MatchFor casts to float before it divides; in whole numbers 1080 / 1920 would be 0 and
        // nearly every upright window would look alike.
        float match = MatchFor(App.Current.Window.Width, App.Current.Window.Height);
        foreach (Canvas canvas in scene.GetComponentsInChildren<Canvas>(includeInactive: true))
            canvas.MatchHeight = match;
    }

    /// <summary>Narrow screens are fitted to their width (0), others to their height (1).</summary>
    public static float MatchFor(int width, int height) => (float)width / height < SceneStock.REFERENCE_ASPECT_RATIO ? 0 : 1;

    /// <summary>
    /// Looks at child 0 alone, so nothing may be put in front of the separator among the children.
    /// </summary>
    private static bool HasSeparator(Canvas canvas) =>
        canvas.Transform.ChildCount > 0 && canvas.Transform.GetChild(0).GetComponent<SceneSeparator>() is not null;

    private static SceneSeparator? AddSeparator(Canvas canvas)
    {
        if (App.Current.Assets.Load<GameObject>(SEPARATOR_PATH) is not { } template)
            return null;
        GameObject copy = EngineObject.Instantiate(template, canvas.Transform);
        // First among the siblings means drawn behind the rest of the canvas, and it is where
        // HasSeparator looks.
        copy.Transform.SetAsFirstSibling();
        return copy.GetComponent<SceneSeparator>();
    }

    /// <summary>The canvas shows when the picture of what stood there before has been made.</summary>
    private static void PutBlurredScreen(SceneObject scene, Canvas canvas)
    {
        // A canvas that already has its separator shows at once with the old picture; any other
        // stays hidden until the callback.
        canvas.Enabled = HasSeparator(canvas);
        if (canvas.Enabled || AddSeparator(canvas) is not { } separator)
        {
            // Without a separator no callback will come, so the canvas must be shown here,
            // unblurred.
            canvas.Enabled = true;
            return;
        }
        BlurImage.StartGenerate(scene.GameObject).OnGenerated = (picture, used) =>
        {
            separator.RawImage.Texture = picture;
            // Only the part of the texture that was filled is shown, from 0,0 to used.
            separator.RawImage.Uv = new Rect(0, 0, used.X, used.Y);
            canvas.Enabled = true;
        };
    }

    /// <summary>A copy of the moving mat, in step with it.</summary>
    private static void PutMenuBackground(Canvas canvas)
    {
        canvas.Enabled = true;
        if (HasSeparator(canvas) || AddSeparator(canvas) is not { } separator)
            return;
        // The copied mat is drawn in place of the separator's own image.
        separator.RawImage.Enabled = false;
        if (SceneStock.GetSceneObject(SceneID.BackGround)?.SceneCanvas.OrNull() is not { Transform.ChildCount: > 0 } mat)
            return;
        GameObject original = mat.Transform.GetChild(0).GameObject;
        GameObject copy = EngineObject.Instantiate(original, separator.Transform);
        if (original.GetComponentInChildren<Animator>() is not { } playing || copy.GetComponentInChildren<Animator>() is not { } following)
            return;
        // The copy enters the same state at the same point: if the mat is at 0.4 of its state, the
        // copy starts at 0.4.
        AnimatorStateInfo state = playing.GetState();
        following.Play(state.FullPathHash, 0, state.NormalizedTime);
    }
}
