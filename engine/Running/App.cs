using System.Reflection;

namespace Tavrin.Engine;

/// <summary>
/// One run of the engine. Its members are its services; <see cref="RunFrame"/> is the order of a frame.
/// </summary>
public sealed class App : IDisposable
{
    private static readonly List<Assembly> s_component_assemblies = [typeof(App).Assembly];

    public App(AppOptions? options = null)
    {
        Options = options ?? new AppOptions();
        Link = Options.Link;
        Current = this;
        MainThread = new MainThread();
        Clock = new Clock(Options.Clock ?? (Options.IsHeadless ? new SteppedTime() : new SystemTime()));
        Files = new Files(Options.DataFolder, Options.TemporaryFolder);
        Hooks = new HookLists();
        Routines = new RoutineHost();
        Removals = new Removals();
        Background = new Background(Options.IsHeadless);
        Scenes = new SceneLoader();
        Assets = new AssetStore();
        Input = new InputService();
        Animation = new AnimationService();
        Physics = new PhysicsWorld();
        Sound = new SoundMixer(Options);
        Interface = new InterfaceService();
        Drawing = new DrawingService(Options);
        Window = new Window(Options);
    }

    /// <summary>The running one. Tests make one after another.</summary>
    public static App Current { get; private set; } = null!;

    /// <summary>Rooms whose component classes scenes and templates may name.</summary>
    public static IReadOnlyList<Assembly> ComponentAssemblies => s_component_assemblies;

    public AppOptions Options { get; }

    /// <summary>The address that was opened last with the game, such as an invitation. Who follows it empties it.</summary>
    public string Link { get; set; }
    public Clock Clock { get; }
    public Files Files { get; }
    public Window Window { get; }
    public InputService Input { get; }
    public SceneLoader Scenes { get; }
    public AssetStore Assets { get; }
    public DrawingService Drawing { get; }
    public InterfaceService Interface { get; }
    public AnimationService Animation { get; }
    public PhysicsWorld Physics { get; }
    public SoundMixer Sound { get; }
    public Background Background { get; }
    public RoutineHost Routines { get; }
    public MainThread MainThread { get; }
    internal HookLists Hooks { get; }
    internal Removals Removals { get; }

    /// <summary>Set by <see cref="Quit"/>; the loop ends after the current frame.</summary>
    public bool IsQuitting { get; private set; }
    public int ExitCode { get; private set; }

    public static void AddComponentAssembly(Assembly assembly)
    {
        if (s_component_assemblies.Contains(assembly))
            return;
        s_component_assemblies.Add(assembly);
        ComponentType.ForgetNames();
    }

    /// <summary>Runs the load hooks of all rooms. Call once, before the first scene.</summary>
    public void Start()
    {
        foreach (Assembly assembly in ComponentAssemblies)
        foreach (Type type in assembly.GetTypes())
        foreach (
            MethodInfo method in type.GetMethods(
                BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly
            )
        )
            if (method.IsDefined(typeof(BeforeFirstSceneAttribute), false))
                Guard.Run(() => method.Invoke(null, null), $"{type.Name}.{method.Name}");
    }

    /// <summary>Frames until someone quits.</summary>
    public int Run()
    {
        while (!IsQuitting)
            RunFrame();
        return ExitCode;
    }

    public void RunFrame()
    {
        Clock.BeginFrame();
        Window.PumpEvents();
        Input.BeginFrame();
        MainThread.Pump();
        Background.Deliver();
        Assets.Advance();
        Scenes.Advance();

        int steps = Clock.TakeFixedSteps();
        if (steps > 0)
            Physics.BeginSteps();
        for (; steps > 0; steps--)
        {
            Clock.InFixedStep = true;
            Hooks.RunFirstFrames();
            Hooks.RunFixedSteps();
            Physics.Step(Clock.FixedStep);
            Clock.InFixedStep = false;
        }

        Physics.PlaceForPicture(Clock.StepFraction);
        Interface.HandleTouches();
        Hooks.RunFirstFrames();
        Hooks.RunUpdates();
        Routines.StepAll();
        Animation.Advance();
        Hooks.RunFirstFrames();
        Hooks.RunLateUpdates();

        Interface.Layout();
        Drawing.DrawFrame();
        Routines.AtEndOfFrame();
        Removals.Run();
        Sound.Update();
        Window.Present();
        Clock.WaitForNextFrame(Window.IsHidden);
    }

    public void Quit(int exitCode = 0)
    {
        ExitCode = exitCode;
        IsQuitting = true;
    }

    /// <summary>Tells all components that the application was paused or resumed, gained or lost the focus, or runs low on memory.</summary>
    public void Notify(Hook hook, bool value = false)
    {
        foreach (Scene scene in Scenes.Loaded.ToArray())
        foreach (GameObject root in scene.RootObjects.ToArray())
        foreach (Component component in root.GetComponentsInChildren<Component>(true))
        {
            if (!component.IsHookedUp || !ComponentType.Of(component.GetType()).Has(hook))
                continue;
            Guard.Run(
                () =>
                {
                    switch (hook)
                    {
                        case Hook.Paused:
                            component.OnPaused(value);
                            break;
                        case Hook.Focused:
                            component.OnFocused(value);
                            break;
                        case Hook.LowMemory:
                            component.OnLowMemory();
                            break;
                        case Hook.Quit:
                            component.OnQuit();
                            break;
                    }
                },
                component.Name
            );
        }
    }

    /// <summary>Quit hooks, then disable and destroy hooks of everything that is left, then the services.</summary>
    public void Dispose()
    {
        Notify(Hook.Quit);
        Scenes.RemoveAll();
        Removals.Run();
        Background.Dispose();
        Sound.Dispose();
        Drawing.Dispose();
        Window.Dispose();
        MainThread.Dispose();
    }
}
