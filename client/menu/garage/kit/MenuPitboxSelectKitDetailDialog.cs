/*
 * Opens a dialog that shows one kit in large, with its name, description, logo and a character's
 * words. Instantiate opens the prefab and passes the item id to SetUp, which builds the text keys
 * and the box's sprite name from it. Logo and character come from s_fans, and a kit that isn't
 * listed there has its box moved to the middle.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>A kit's box in large, what it is like, and who would take it.</summary>
public sealed class MenuPitboxSelectKitDetailDialog : Component
{
    private const string PREFAB_PATH = "Menu/Status/MenuSlelectkitDialog";

    /// <summary>The first kit is anybody's.</summary>
    private static readonly Dictionary<int, (string logo, string character)> s_fans = new()
    {
        [20102700] = ("Logo_IP015", "okko-explain"),
        [20102200] = ("Logo_IP001", "pia-explain"),
        [20113000] = ("Logo_IP018", "bruna-explain"),
    };

    [SceneData]
    private Image m_chara_image = null!;

    [SceneData]
    private Image m_kit_image = null!;

    [SceneData]
    private Image m_logo_image = null!;

    [SceneData]
    private Label m_name_text = null!;

    [SceneData]
    private Label m_description_text = null!;

    /// <summary>What the character beside the box says of it.</summary>
    [SceneData]
    private Label m_words_text = null!;

    [SceneData]
    private Animator m_animator = null!;

    public static MenuPitboxSelectKitDetailDialog? Instantiate(int item_id)
    {
        MenuPitboxSelectKitDetailDialog? made = OwnDialog.Open<MenuPitboxSelectKitDetailDialog>(PREFAB_PATH);
        // When Open gives null, SetUp is skipped and the caller receives the null.
        made?.SetUp(item_id);
        return made;
    }

    private void SetUp(int item_id)
    {
        m_name_text.Text = $"TEXT_ID_SELECT_MACHINE_NAME_{item_id}";
        m_description_text.Text = $"TEXT_ID_SELECT_MACHINE_DESICRIPTION_{item_id}";
        m_words_text.Text = $"TEXT_ID_SELECT_MACHINE_WORDS_{item_id}";
        MenuUtility.LoadSprite(m_kit_image, "Assets/Data/Bundle/xxxxx/Menu/Icon", "Texture/Large/", item_id.ToString());
        (string logo, string character) fan = s_fans.GetValueOrDefault(item_id, ("", ""));
        MenuUtility.LoadSprite(m_logo_image, "Assets/Data/Bundle/xxxxx/Menu/Logo", file_path: "", fan.logo);
        MenuUtility.LoadCharacterSprite(m_chara_image, fan.character);
        // An id missing from s_fans yields two empty names, so an empty character name marks a kit
        // with nobody beside the box.
        if (fan.character.Length == 0 && m_kit_image.RectTransform is { } box)
        {
            (box.AnchorMin, box.AnchorMax, box.Pivot) = (Centred(box.AnchorMin), Centred(box.AnchorMax), Centred(box.Pivot));
            // Anchors and pivot at 0.5 only move the point the offset counts from. The old X
            // offset has to become 0 too, or the box could stay beside the centre; Y is left
            // alone.
            box.AnchoredPosition = box.AnchoredPosition with { X = 0 };
        }

        static Vector2 Centred(Vector2 place) => place with { X = 0.5f };
    }

    public void OnClose()
    {
        SoundUtility.PlayMenuSE_GENERALPRESS();
        this.CloseDialog(m_animator);
    }
}
