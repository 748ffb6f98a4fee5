/*
 * Shows a customize level next to its limit, on separate labels that are coloured once a cap is
 * reached. ChangeInfo gets both numbers from its caller, takes the player's own level from
 * UserDataHolder and draws each label through Show.
 */
namespace Tavrin.Client.Menu;

/// <summary>The level of a customize, and how far it can go.</summary>
public sealed class MenuUpgradeLevel : Component
{
    public const int UPPER_LIMIT = 50;
    private const string UPPER_LIMIT_TEXT_COLOR = "407700";

    [SceneData]
    private Label m_text_lv = null!;

    [SceneData]
    private Label m_text_slash = null!;

    [SceneData]
    private Label m_text_current_lv = null!;

    [SceneData]
    private Label m_text_upper_limit = null!;

    [SceneData]
    private GameObject m_obj_upper_limit_icon = null!;

    /// <summary>No slot gets above its owner's level.</summary>
    internal static int PlayerLimit => Math.Min(UserDataHolder.UserInfo.Body.level, UPPER_LIMIT);

    /// <param name="upper_limit">Below 0 = not shown.</param>
    public void ChangeInfo(int customize_slot_level, int upper_limit)
    {
        // Two caps are judged apart. For a player at level 50 and a slot at 30 with limit 50, the
        // limit is coloured and gets its icon while the 30 stays plain; the 30 and the slash are
        // coloured only once the slot itself reaches 50.
        bool is_highest = customize_slot_level >= UPPER_LIMIT,
            is_last_limit = UserDataHolder.UserInfo.Body.level >= UPPER_LIMIT,
            has_limit = upper_limit >= 0;
        Show(m_text_lv, TextTable.GetText("TEXT_ID_LEVEL"), is_highest, is_shown: true);
        Show(m_text_current_lv, customize_slot_level.ToString(), is_highest, is_shown: true);
        Show(m_text_slash, "/", is_highest, has_limit);
        Show(m_text_upper_limit, upper_limit.ToString(), is_last_limit, has_limit);
        m_obj_upper_limit_icon.SetActive(is_last_limit && has_limit);
    }

    private static void Show(Label? label, string text, bool is_marked, bool is_shown)
    {
        // A missing label is passed over, so the others are still drawn.
        if (!label.IsAlive())
            return;
        label.GameObject.SetActive(is_shown);
        label.Text = is_marked ? MenuUtility.GetColorText(text, UPPER_LIMIT_TEXT_COLOR) : text;
    }
}
