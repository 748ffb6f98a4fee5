/*
 * Builds the picture of a grade's emblem inside a place in a menu. MenuPvpEmblemParent remembers
 * the last id and level, and when they change it throws the old MenuPvpEmblem away and has a new
 * one made from a template, then passes the id and level on to it. The emblem loads its images
 * through MenuUtility and scales itself in OnLateUpdate until it fills its parent.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>Where a grade's emblem stands; it fills the place.</summary>
public sealed class MenuPvpEmblemParent : Component
{
    private MenuPvpEmblem? m_emblem;
    /// <summary>
    /// Starts at -1, so the first call with an id from 0 up differs and builds the emblem.
    /// SetEmblem puts the level back to -1, so a later level for the same id isn't taken for a
    /// repeat.
    /// </summary>
    private int m_emblem_id = -1,
        m_emblem_level = -1;

    public void SetEmblem(int emblem_id)
    {
        if (emblem_id == m_emblem_id)
            return;
        m_emblem_id = emblem_id;
        m_emblem_level = -1;
        CreateEmblem();
        m_emblem.OrNull()?.SetEmblem(emblem_id);
    }

    public void SetEmblemAndLevel(int emblem_id, int level)
    {
        if (emblem_id == m_emblem_id && level == m_emblem_level)
            return;
        m_emblem_id = emblem_id;
        m_emblem_level = level;
        CreateEmblem();
        m_emblem.OrNull()?.SetEmblemAndLevel(emblem_id, level);
    }

    /// <summary>
    /// Works from m_emblem_id, so the id must be stored first. A negative id, or a place without a
    /// RectTransform, leaves no emblem after the old one is destroyed.
    /// </summary>
    public void CreateEmblem()
    {
        Destroy(m_emblem.OrNull()?.GameObject);
        m_emblem = m_emblem_id < 0 || RectTransform is not { } place ? null : MenuPvpEmblem.Instantiate(place, m_emblem_id);
    }
}

/// <summary>A grade's emblem with the digits of its level.</summary>
public sealed class MenuPvpEmblem : Component
{
    private const string TEMPLATE_PATH = "Menu/Pvp/MenuPvpEmblem",
        DEFAULT_TEMPLATE_PATH = TEMPLATE_PATH + "1";

    [SceneData]
    private Image m_image_main = null!;

    [SceneData]
    private Image m_image_level1 = null!;

    [SceneData]
    private Image m_image_level10 = null!;

    public static MenuPvpEmblem? Instantiate(RectTransform parent, int emblem_id)
    {
        // An emblem may have a template of its own, named by its id: id 7 looks for TEMPLATE_PATH
        // with 7 behind it, and takes the default template if no such asset exists.
        string own = TEMPLATE_PATH + emblem_id;
        MenuPvpEmblem? made = Widget.Make<MenuPvpEmblem>(App.Current.Assets.Exists(own) ? own : DEFAULT_TEMPLATE_PATH, parent);
        // Scaled at once, so that it needn't wait for the next late update if the sizes are known
        // already.
        made?.OnLateUpdate();
        return made;
    }

    /// <summary>As large as its place, once that has been laid out.</summary>
    protected override void OnLateUpdate()
    {
        // Sizes are zero before the layout has run; leaving here avoids a division by zero, and a
        // later frame tries again.
        if (Transform.Parent is not RectTransform place || RectTransform is not { Rect: { Width: > 0, Height: > 0 } own })
            return;
        // A place of 200 by 100 around an emblem of 100 by 100 gives the scale 2, 1, 1: it is
        // stretched, the proportions aren't kept.
        var scale = new Vector3(place.Rect.Width / own.Width, place.Rect.Height / own.Height, 1);
        if (scale is { X: > 0, Y: > 0 } && Transform.LocalScale != scale)
            Transform.LocalScale = scale;
    }

    public void SetEmblem(int emblem_id)
    {
        m_image_level1.GameObject.SetActive(false);
        m_image_level10.GameObject.SetActive(false);
        MenuUtility.LoadPvpGradeEmblem(m_image_main, emblem_id);
    }

    public void SetEmblemAndLevel(int emblem_id, int level)
    {
        m_image_level1.GameObject.SetActive(true);
        // Level 7 shows a 7 alone; level 12 shows 2 in the ones image and 1 in the tens image.
        m_image_level10.GameObject.SetActive(level > 9);
        MenuUtility.LoadPvpGradeEmblemNumber(m_image_level1, emblem_id, level % 10);
        if (level > 9)
            MenuUtility.LoadPvpGradeEmblemNumber(m_image_level10, emblem_id, level / 10);
        MenuUtility.LoadPvpGradeEmblem(m_image_main, emblem_id);
    }
}
