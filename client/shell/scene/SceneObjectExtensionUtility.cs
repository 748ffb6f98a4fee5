namespace Tavrin.Client.Shell;

public static class SceneObjectExtensionUtility
{
    /// <summary>The root of the scene that holds the object, or none when it lies outside of all screens.</summary>
    public static SceneObject? FindSceneObject(this GameObject target) =>
        SceneStock.GetSceneObject(target.Scene)
        ?? target.Scene.RootObjects.FirstOrDefault(root => root.Tag == nameof(SceneObject))?.GetComponent<SceneObject>();

    public static SceneObject? FindSceneObject(this Component target) => target.GameObject.FindSceneObject();
}
