/*
 * Draws an item's icon from a TypePlate.IconInfo: picture, frame, rarity mark, caption and check
 * mark. Each of these is optional in the scene, and Show skips what is absent.
 */
namespace Tavrin.Client.Menu;

/// <summary>An item's picture with its frame, caption and marks.</summary>
[Alias("IconPartsSlave")]
public partial class IconParts : Component
{
    [SceneData] private Image? m_frame_image;
    [SceneData] private Image? m_icon_image;
    [SceneData] private Image? m_rare_image;
    [SceneData] private Label? m_text;
    [SceneData] private GameObject? m_checked_image;

    public bool IsChecked { set => m_checked_image.OrNull()?.SetActive(value); }

    public void Show(TypePlate.IconInfo info)
    {
        if (m_icon_image != null) MenuUtility.LoadIconSprite(m_icon_image, info.ItemId, MenuUtility.IconSpriteType.Middle);
        // Rarity is clamped to 0 to 7 to stay within the numbered sprites: 9 loads item-7.
        if (m_frame_image != null) m_frame_image!.Sprite = App.Current.Assets.Load<Sprite>("slice/item-" + Math.Clamp(info.Rarity, 0, 7));
        if (m_rare_image != null) m_rare_image!.Sprite = App.Current.Assets.Load<Sprite>("rare/" + Math.Clamp(info.Rarity, 0, 7));
        if (m_text != null)
        {
            // A given text wins over the count; a count of 0 or less leaves the caption empty.
            m_text!.Text = info.Text.Length > 0 ? info.Text : info.Count > 0 ? "× " + info.Count.ToCommaString() : "";
            // The caption's parent is hidden along with an empty caption.
            m_text.Transform.Parent?.GameObject.SetActive(m_text.Text.Length > 0);
        }
        IsChecked = info.IsChecked;
    }
}
