/*
 * Holds one child object per scene tag, and Add hangs objects below the child of their tag. When a
 * scene unloads, its tags are checked, and those no longer in use have their objects destroyed
 * while the holder itself stays. Holders are found by name, so they must keep the tag's name.
 */
namespace Tavrin.Client.Shell;

/// <summary>Keeps objects across scenes, each below the holder of a tag. They go with the last scene that carries the tag.</summary>
public sealed class GameObjectStorage : Component
{
    private static readonly SceneCategoryTagDefines[] s_tag_defines = Enum.GetValues<SceneCategoryTagDefines>();
    private static GameObjectStorage? s_instance;

    protected override void OnCreated()
    {
        s_instance = this;
        foreach (SceneCategoryTagDefines tag in s_tag_defines)
            new GameObject(tag.ToString()).Transform.SetParent(Transform, keepWorldPlacement: false);
        SceneStock.OnUnload.AddListener(id =>
        {
            foreach (SceneCategoryTagDefines tag in SceneStock.GetSceneManifest(id)?.SceneCategoryTags ?? [])
                if (!SceneStock.IsCategoryTagUsed(tag))
                    RemoveCategoryTag(tag);
        });
    }

    public static void Add(GameObject target, SceneCategoryTagDefines tag = SceneCategoryTagDefines.Resident)
    {
        // Without a storage the target stays where it is.
        if (s_instance != null)
            target.Transform.SetParent(GetTagObjectTransform(tag), keepWorldPlacement: false);
    }

    public static void Remove(GameObject target) => Destroy(target);

    public static void RemoveCategoryTag(SceneCategoryTagDefines tag)
    {
        // Loops over a copy, so that destroying children can't disturb the walk.
        foreach (Transform child in GetTagObjectTransform(tag)?.Children.ToArray() ?? [])
            Destroy(child.GameObject);
    }

    public static Transform? GetTagObjectTransform(SceneCategoryTagDefines tag) =>
        !s_instance.IsAlive() ? null : s_instance.Transform.Find(tag.ToString());
}
