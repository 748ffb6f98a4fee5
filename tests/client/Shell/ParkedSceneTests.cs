/*
 * Checks scenes whose life differs from plain load and unload. Each test starts the client, leaves
 * Boot, and then compares what SceneStock holds with the objects that are alive or the scenes that
 * the engine has loaded. Edit changes the scene table so that Shop is parked when it is left.
 */
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Shell;

/// <summary>Scenes that are parked instead of unloaded, loaded ahead, or returned before they stood.</summary>
public sealed class ParkedSceneTests : ShellTest
{
    /// <summary>
    /// Puts the flag into the Shop entry by text. If the table spells that entry differently,
    /// Replace changes nothing and Shop is not parked.
    /// </summary>
    protected override string Edit(string table) =>
        table.Replace("\"name\": \"Shop\"", "\"name\": \"Shop\", \"is_cached_on_unload\": true");

    [Fact]
    public void Parked_scene_comes_back_as_it_was()
    {
        Start();
        Scene(SceneID.Boot).ChangeScene(SceneID.Shop);
        Settle();
        SceneObject shop = Active;
        var events = new List<string>();
        shop.OnCached.AddListener(() => events.Add("cached"));
        shop.OnResumed.AddListener(() => events.Add("resumed"));
        shop.ChangeScene(SceneID.Title);
        Settle();
        // Parked means out of the stock, yet alive and inactive.
        Assert.False(SceneStock.Contains(SceneID.Shop));
        Assert.True(shop.IsAlive() && !shop.GameObject.ActiveInHierarchy);
        Active.ChangeScene(SceneID.Shop, "again");
        Settle();
        // The same object must return, but with the arguments of the new call.
        Assert.Same(shop, Active);
        Assert.Equal(["again"], shop.GetComponent<ArgumentRecorder>()!.Arguments!);
        Assert.Equal(["cached", "resumed"], events);
        Assert.True(shop.GameObject.ActiveInHierarchy && shop.SceneCanvas!.IsActiveAndEnabled);
    }

    [Fact]
    public void Scene_loaded_ahead_waits_hidden()
    {
        Start();
        Scene(SceneID.Boot).ChangeScene(SceneID.Title);
        Settle();
        SceneRequest ahead = Active.PreloadScene(SceneID.Present)!;
        FramesUntil(() => ahead.isDone);
        // A scene loaded ahead doesn't count as standing until somebody changes to it.
        Assert.False(SceneStock.Contains(SceneID.Present));
        SceneObject waiting = ahead.LoadedSceneObject!;
        Active.ChangeScene(SceneID.Present);
        Settle();
        Assert.Same(waiting, Active);
    }

    [Fact]
    public void Scene_returned_before_it_stood_is_gone()
    {
        Start();
        Scene(SceneID.Boot).ChangeScene(SceneID.Title);
        Settle();
        // No frame runs between the add and the close, so the close meets a request that is still
        // open.
        Active.AddScene(SceneID.HeaderHUDRacerInfo);
        Active.CloseScene(SceneID.HeaderHUDRacerInfo);
        Settle();
        Assert.Equal([1, 2], Loaded());
        Active.AddScene(SceneID.HeaderHUDRacerInfo);
        Active.CloseScene(SceneID.HeaderHUDRacerInfo);
        Active.AddScene(SceneID.HeaderHUDRacerInfo); // wanted again before the first load has ended
        Settle();
        Assert.Equal([1, 2, 10], Loaded());
        // The stock alone could hide a second copy, so the engine's own list is checked for
        // exactly one.
        Assert.Single(App.Scenes.Loaded, scene => scene.Name == nameof(SceneID.HeaderHUDRacerInfo));
    }
}
