/*
 * Fills and empties the body of the dialog. Parts are the children of m_parent_obj_base, so a
 * part's index is its place among them, and each change here marks the body for a new layout.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

public sealed partial class SelectDialog
{
    /// <summary>Puts something below all content so far; the buttons stay last.</summary>
    public void AddPartsObj(GameObject? part)
    {
        if (!part.IsAlive())
            return;
        // Starts the reading time again: in a dialog that is for reading, the main key counts only
        // SECONDS_TO_READ after the last part came.
        m_filled_at = App.Current.Clock.UnscaledTime;
        part.Transform.SetParent(m_parent_obj_base, keepWorldPlacement: false);
        part.Transform.LocalScale = Vector3.One;
        part.Transform.LocalPosition = Vector3.Zero;
        if (ButtonLayout is { } buttons && ReferenceEquals(buttons.Transform.Parent, m_parent_obj_base))
            buttons.Transform.SetAsLastSibling();
        Relayout();
    }

    public void AddPartsObj(Component? part) => AddPartsObj(part.OrNull()?.GameObject);

    public void RemoveParts(int index)
    {
        EngineObject.Destroy(GetPartsObject(index));
        Relayout();
    }

    public void RemovePartsAll()
    {
        // Goes through a copy, as destroying may change the children during the loop.
        foreach (Transform part in m_parent_obj_base.Children.ToArray())
            if (ButtonLayout is not { } buttons || !ReferenceEquals(part, buttons.Transform))
                EngineObject.Destroy(part.GameObject);
        Relayout();
    }

    /// <summary>
    /// Counts the button row, too, if it stands in the body.
    /// </summary>
    public int GetPartsCount() => m_parent_obj_base.ChildCount;

    public GameObject? GetPartsObject(int index)
    {
        return index >= 0 && index < m_parent_obj_base.ChildCount ? m_parent_obj_base.GetChild(index).GameObject : null;
    }

    private void Relayout()
    {
        App.Current.Interface.MarkForLayout(m_parent_obj_base);
    }
}
