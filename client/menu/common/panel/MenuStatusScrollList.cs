using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>A tab's rows; whoever fills it keeps them.</summary>
public sealed class MenuStatusScrollList : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusScrollList";

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private RectTransform m_obj_content = null!;

    public static MenuStatusScrollList? Instantiate(RectTransform? parent)
    {
        MenuStatusScrollList? made = Widget.Make<MenuStatusScrollList>(TEMPLATE_PATH, parent);
        // by then the rows are laid out
        MenuUtility.WaitCount(3, () =>
        {
            if (made.IsAlive() && made.m_scroll_rect != null)
                made.m_scroll_rect!.NormalizedPosition = new Vector2(0, 1);
        });
        return made;
    }

    public void AddPartsObj(Component? row)
    {
        if (!row.IsAlive())
            return;
        row.Transform.SetParent(m_obj_content, keepWorldPlacement: false);
        row.Transform.LocalScale = Vector3.One;
    }

    /// <summary>The row lives on elsewhere.</summary>
    public void RemoveParts(int index) => GetPartsObject(index)?.Transform.SetParent(null, keepWorldPlacement: false);

    public void RemoveAllParts()
    {
        for (int i = GetCountPartsObject() - 1; i >= 0; i--)
            Destroy(GetPartsObject(i)!);
    }

    public void HideAllParts()
    {
        for (int i = 0; i < GetCountPartsObject(); i++)
            GetPartsObject(i)!.SetActive(false);
    }

    public GameObject? GetPartsObject(int index) => (uint)index < GetCountPartsObject() ? m_obj_content.GetChild(index).GameObject : null;

    public int GetCountPartsObject() => m_obj_content.ChildCount;
}
