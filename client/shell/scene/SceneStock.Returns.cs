/*
 * Ends the use of scenes. Every scene has a set of user ids; Return removes the caller from it and
 * calls Close when the set is empty, and it also returns the scenes that were added or that the
 * manifest uses. Close sets the closing flag and either starts the animation or queues the unload
 * for OnLateUpdate. Companions requested with tags have Resident as their user and go when no tag
 * fits the active scene.
 */
namespace Tavrin.Client.Shell;

public sealed partial class SceneStock
{
    /// <summary>A scene stops using another one, which closes when it was the last.</summary>
    public static void ReturnScene(SceneID id, SceneID caller) => Instance?.Return(id, caller);

    /// <summary>Ends a request with tags.</summary>
    public static void ReturnSceneWithTag(SceneID id)
    {
        if (Instance is not { } stock)
            return;
        stock.m_tag_dependent_scenes.Remove(id);
        // Has to name Resident, the user under which RequestWithTag entered the scene.
        stock.Return(id, SceneID.Resident);
    }

    /// <summary>Moves one use of a scene from one user to another.</summary>
    public static void DelegateScene(SceneID target, SceneID from, SceneID to)
    {
        // All three scenes must stand, otherwise nothing is moved.
        if (GetSceneObject(target) is null || GetSceneObject(from) is not { } giver || GetSceneObject(to) is not { } receiver)
            return;
        // Only a real user can hand over its use; otherwise the receiver would gain one that
        // nobody gave up.
        if (!Instance!.UsersOf(target).Remove((int)from))
            return;
        // Users form a set, so if the receiver already used the target, the two uses become one.
        Instance.UsersOf(target).Add((int)to);
        giver.RemoveAddedScene(target);
        // A scene may be its own user but must not be in its own added scenes, since Return walks
        // that set and would call itself without end.
        if (target != to)
            receiver.AddAddedScene(target);
    }

    /// <summary>Sends away the scenes that share no tag with the next one.</summary>
    public static void ReturnSceneCategoryTagNotMatched(SceneID next)
    {
        if (Instance is not { } stock || stock.m_manifests[next]?.SceneCategoryTags is not { } matcher)
            return;
        // Each scene is returned with itself as the caller, so its other users keep their hold. A
        // transit scene is judged by its destination and stays when that has no manifest.
        foreach (SceneID id in SCENE_IDS)
            if (
                id != next
                && stock.UsersOf(id).Exists
                && stock.EffectiveManifest(id)?.SceneCategoryTags is { } tags
                && !IsMatched(matcher, tags)
            )
                stock.Return(id, id);
    }

    private static bool IsMatched(SceneCategoryTagDefines[] matcher, SceneCategoryTagDefines[] candidate)
    {
        foreach (SceneCategoryTagDefines tag in candidate)
        {
            // A candidate with the Resident bit matches any scene. Other tags match on one common
            // bit, so 6 fits 4; a candidate without tags matches nothing.
            if ((tag & SceneCategoryTagDefines.Resident) != 0)
                return true;
            foreach (SceneCategoryTagDefines wanted in matcher)
                if ((tag & wanted) != 0)
                    return true;
        }
        return false;
    }

    private void Return(SceneID id, SceneID caller)
    {
        if (SceneOf(id) is not { } scene)
        {
            // Still loading: when nobody is left, the hand-over throws it away, and what it brought along goes now.
            if (UsersOf(id).Remove((int)caller) && !UsersOf(id).Exists)
                ReturnSubScenes(id);
            return;
        }
        // Walks a copy, because the nested returns may change the set.
        foreach (int added in scene.AddedScenes.ToArray())
            Return((SceneID)added, id);
        UsersOf(id).Remove((int)caller);
        if (!UsersOf(id).Exists)
            Close(id);
        ReturnSubScenes(id);
    }

    private void ReturnSubScenes(SceneID id)
    {
        if (m_manifests[id] is not { } manifest)
            return;
        foreach (SceneID sub in manifest.UseScenesDefine)
            Return(sub, id);
    }

    private void Close(SceneID id)
    {
        // A second call while the scene closes must not start the animation or queue the unload
        // again.
        if (m_is_closing_scenes[(int)id] || SceneOf(id) is not { } scene)
            return;
        m_is_closing_scenes[(int)id] = true;
        if (scene.Animator != null)
            scene.StartCloseAnimation();
        else
            m_unload_request_scenes.Enqueue(id);
    }

    /// <summary>Closes the companions that share no tag with the scene in front.</summary>
    private void ReturnTagDependentScenes()
    {
        SceneID current = m_active_scene_changer.GetCurrent();
        // A transit scene whose destination has no manifest gives null, so its own manifest stands
        // in.
        SceneManifest? active = EffectiveManifest(current) ?? m_manifests[current];
        // Goes backwards so that RemoveAt does not shift entries still to be visited.
        for (int i = m_tag_dependent_scenes.Count - 1; i >= 0; i--)
        {
            // Closing a scene can run other code that shortens the list, so the index is tested
            // again.
            if (i >= m_tag_dependent_scenes.Count)
                continue;
            SceneID id = m_tag_dependent_scenes[i];
            // One tag in common with the active scene is enough to stay; a companion without a
            // manifest goes.
            if (m_manifests[id]?.SceneCategoryTags is { } tags && Array.Exists(tags, tag => active?.HasCategoryTag(tag) ?? false))
                continue;
            UsersOf(id).Remove((int)SceneID.Resident);
            Close(id);
            m_tag_dependent_scenes.RemoveAt(i);
        }
    }
}
