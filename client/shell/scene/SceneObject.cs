/*
 * Holds the state, events and controllers of one loaded scene, and switches those controllers as
 * the scene moves to the front or back. OnCreated finds the canvas, looks up the manifest by the
 * scene's name, binds the markers and then calls SceneStock, which builds the manager if there is
 * none. SceneStock later raises OnInitializeEnd, and that opens the animator where there is one.
 * On the way out StartCloseAnimation starts the closing animation, and NotifyCloseAnimationEnd
 * sets a flag that SceneStock polls before it unloads the scene.
 */
namespace Tavrin.Client.Shell;

/// <summary>
/// Root of every scene, and the only way in which a screen opens, changes, adds, fades to or closes scenes. A screen reads its
/// arguments when it has been initialised, and answers through <see cref="FinishedArg"/> or callbacks in its arguments.
/// </summary>
public sealed partial class SceneObject : Component
{
    /// <summary>
    /// The highest id plus one, not the number of ids, so that arrays indexed by the id fit even
    /// with gaps: ids 0, 3 and 7 give 8.
    /// </summary>
    public static readonly int SCENE_ID_COUNT = (int)Enum.GetValues<SceneID>().Max() + 1;
    public const string TAG = "SceneObject";

    /// <summary>Class names of facades on other nodes than the root, in order; empty = the root's classes.</summary>
    [SceneData]
    private string m_facades = "";

    /// <summary>Only the resident scene keeps its own.</summary>
    [SceneData]
    private Camera? m_canvas_camera;

    private IntSet? m_added_scenes;
    /// <summary>
    /// Filled at the first use of Facade and not searched again, so a component added after that is
    /// not found.
    /// </summary>
    private Component[]? m_facade;
    private HTTPConnection? m_http_connection;
    private SceneID? m_is_front_of;
    /// <summary>
    /// Built at the first use of Managed and then kept; built before OnCreated has set Manifest, it
    /// would miss WorksBehind and list the facades.
    /// </summary>
    private Managee? m_managee;

    public Scene Scene => GameObject.Scene;
    public SceneManifest? Manifest { get; private set; }
    /// <summary>
    /// Falls back to 0 when the scene's name is no SceneID and there is thus no manifest.
    /// </summary>
    public SceneID SceneID => Manifest?.SceneID ?? 0;
    public Canvas? SceneCanvas { get; private set; }
    public int CanvasSortingOrder
    {
        get => SceneCanvas.OrNull()?.SortingOrder ?? 0;
        set
        {
            if (SceneCanvas.IsAlive())
                SceneCanvas.SortingOrder = value;
        }
    }
    public Camera? CanvasCamera
    {
        get => m_canvas_camera;
        internal set => m_canvas_camera = value;
    }
    public bool EnabledActiveScene => Manifest?.EnabledActiveScene ?? false;
    public SceneManifest.BackgroundKind BackgroundKind => Manifest?.BackgroudKind ?? SceneManifest.BackgroundKind.None;
    public IReadOnlyList<GameData.UserDataBase> UserData => Manifest?.UserData ?? [];

    /// <summary>Scenes that this one added and that close with it.</summary>
    public IntSet AddedScenes => m_added_scenes ??= new IntSet(SCENE_ID_COUNT);
    public int? BGMID { get; set; }

    /// <summary>What the opener's finished event receives.</summary>
    public object? FinishedArg { get; set; }
    public SceneAnimator? Animator { get; private set; }
    public TransitPointScene? TransitPoint => GetComponent<TransitPointScene>();
    /// <summary>
    /// Stays true until SceneStock's update has seen it, reset it and queued the unload.
    /// </summary>
    public bool IsCloseAnimationEnd { get; private set; }

    /// <summary>The scene directly in front of which this one is drawn.</summary>
    public SceneID? IsFrontOf
    {
        get => m_is_front_of;
        set
        {
            // Only a changed value marks it, and an earlier mark is kept: going from A to B and
            // back to A leaves it dirty.
            IsFrontOfDirty |= m_is_front_of != value;
            m_is_front_of = value;
        }
    }
    public bool IsFrontOfDirty { get; internal set; }

    /// <summary>The server call that came with the scene.</summary>
    public HTTPConnection? HTTPConnection
    {
        get => m_http_connection;
        set
        {
            m_http_connection = value;
            // Null clears the connection silently. On a fresh load the request assigns it after
            // OnInitializeEnd, so listeners added during initialisation hear it.
            if (value is not null)
                OnHTTPConnectionSet.Invoke(value);
        }
    }

    public OnInitializeEndEvent OnInitializeEnd { get; } = new();
    public SceneEvent OnFront { get; } = new();
    public SceneEvent OnBack { get; } = new();
    public SceneEvent OnOpenAnimationEnd { get; } = new();
    public SceneEvent OnCloseAnimationEnd { get; } = new();
    public SceneEvent<object?> OnFinished { get; } = new();
    public SceneEvent OnCached { get; } = new();
    public SceneEvent OnResumed { get; } = new();
    public SceneEvent<HTTPConnection> OnHTTPConnectionSet { get; } = new();

    /// <summary>The scene's controllers.</summary>
    public Component[] Facade => m_facade ??= FindFacades();

    /// <summary>Parts that rest while another scene stands in front.</summary>
    public Managee Managed => m_managee ??= new Managee { Scripts = Manifest?.WorksBehind == true ? [] : Facade };

    /// <summary>
    /// Switch touches only what these arrays name. Buttons and Animators start empty, so until they
    /// are filled only the scripts are switched.
    /// </summary>
    public sealed class Managee
    {
        public Component[] Scripts = [];
        public Button[] Buttons = [];
        public Animator[] Animators = [];
    }

    public bool Is(SceneID id) => SceneID == id;

    /// <summary>
    /// Takes the first match in the order of Facade; T may be an interface, and null entries are
    /// skipped.
    /// </summary>
    public T? FindFacade<T>()
        where T : class
    {
        foreach (Component facade in Facade)
            if (facade != null && facade is T found)
                return found;
        return null;
    }

    /// <summary>The scene object of the scene in which an object lies.</summary>
    public static SceneObject? Of(GameObject? target)
    {
        if (!target.IsAlive() || !target.Scene.IsValid)
            return null;
        // The stock knows a scene only once it has been taken over; before that, the search
        // through the roots finds it.
        return SceneStock.GetSceneObject(target.Scene) ?? FindIn(target.Scene);
    }

    internal static SceneObject? FindIn(Scene scene)
    {
        foreach (GameObject root in scene.RootObjects)
            if (root.Tag == TAG && root.GetComponent<SceneObject>() is { } found)
                return found;
        return null;
    }

    protected override void OnCreated()
    {
        SceneCanvas = GetComponentInChildren<Canvas>(includeInactive: true);
        if (Enum.TryParse(Scene.Name, out SceneID id))
            Manifest = SceneTable.Load()[id];
        // Includes inactive objects, so that markers on parts that start hidden are bound too.
        foreach (Component component in GetComponentsInChildren<Component>(includeInactive: true))
            SceneMarkers.BindAll(this, component);
        // Needs Manifest: the first call makes the manager, which files this scene under its
        // SceneID at once.
        SceneStock.InitializeIfNeeded(this);
        OnFront.AddListener(SwitchOn);
        OnBack.AddListener(SwitchOff);
        // One animation name is enough for an animator. With all three empty there is none, and
        // SceneStock queues the unload without waiting for an animation.
        if (Manifest is { Animations: not ("", "", "") })
        {
            Animator = GetComponent<SceneAnimator>() ?? AddComponent<SceneAnimator>();
            Animator.SetUp(this);
            // Opening waits for this event because the canvas is set up and entered in the drawing
            // order just before it.
            OnInitializeEnd.AddListener((_, _) => Animator.Open());
        }
    }

    private Component[] FindFacades()
    {
        // Without names, the root's components count, except this one, the animator and whatever
        // comes from the assembly that defines Component.
        if (m_facades.Length == 0)
            return
            [
                .. GameObject.Components.Where(c =>
                    c is not SceneObject and not SceneAnimator && c.GetType().Assembly != typeof(Component).Assembly
                ),
            ];
        // Each name takes the first component, inactive ones included, whose class name is exactly
        // equal; a base class name does not match. A name without a match is dropped silently, so
        // the result can be shorter than the list.
        Component[] all = GetComponentsInChildren<Component>(includeInactive: true);
        return
        [
            .. m_facades
                .Split(' ', StringSplitOptions.RemoveEmptyEntries)
                .Select(name => Array.Find(all, c => c.GetType().Name == name))
                .OfType<Component>(),
        ];
    }

    internal void SwitchOff() => Switch(false);

    internal void SwitchOn() => Switch(true);

    private void Switch(bool on)
    {
        Managee managed = Managed;
        // Animators go on before the scripts and buttons and off after them, so the two directions
        // mirror each other.
        if (on)
            foreach (Animator animator in managed.Animators)
                if (animator != null)
                    animator.Enabled = true;
        foreach (Component script in managed.Scripts)
            if (script != null)
                script.Enabled = on;
        foreach (Button button in managed.Buttons)
            if (button != null)
                button.IsInteractable = on;
        if (!on)
            foreach (Animator animator in managed.Animators)
                if (animator != null)
                    animator.Enabled = false;
    }

    internal void StartCloseAnimation()
    {
        // Comes first so that the managed scripts and buttons no longer react while the scene
        // closes.
        SwitchOff();
        // Without a living animator nothing is started here that would report an end, so
        // SceneStock calls this only when one is set.
        if (Animator.IsAlive())
            Animator.Close();
    }

    internal void NotifyOpenAnimationEnd() => OnOpenAnimationEnd.Invoke();

    internal void NotifyCloseAnimationEnd()
    {
        // Set before the event, so that listeners already read true.
        IsCloseAnimationEnd = true;
        OnCloseAnimationEnd.Invoke();
    }

    internal void ResetCloseAnimationEndFlag() => IsCloseAnimationEnd = false;
}
