namespace Tavrin.Client.Menu;

/// <summary>The mark on a locked button, with the number of the world map or stage that opens it.</summary>
public sealed class MenuTutorialLock : Component
{
    public const string TEMPLATE_PATH = "Menu/Tutorial/Tutorial_Rock";

    /// <summary>Of a locked key, which still says why when it is tapped.</summary>
    internal const string LOOK = "disabled";

    [SceneData]
    private Label m_text_level = null!;

    /// <summary>For what has no look of its own.</summary>
    [SceneData]
    private GameObject m_obj_shade = null!;

    public static MenuTutorialLock? Instantiate(int world_map_id, RectTransform? parent)
    {
        MenuTutorialLock? made = Widget.Make<MenuTutorialLock>(TEMPLATE_PATH, parent);
        if (made is null)
            return null;
        made.GameObject.GetOrAddComponent<LayoutElement>().IsOutside = true; // it covers the button, not one of its parts
        made.RectTransform?.Fill();
        made.m_obj_shade.SetActive(parent?.GetComponent<StateLook>() is null);
        if (made.m_text_level is { } level)
        {
            level.Text = MenuTutorialManager.WorldNumber(world_map_id);
            level.Transform.Parent!.GameObject.SetActive(level.Text != "");
        }
        return made;
    }
}
