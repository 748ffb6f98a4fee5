/*
 * Fills two widgets for lent bodies: a row for one lent by a team member, and a panel for the
 * player's own. Both are filled through SetBody, which can be called again on the same object, and
 * both pass a tap on to a delegate from outside. The row gets its delegate with each SetBody,
 * while the panel looks up OnClickSelectIcon only when it is tapped, so that may be set later.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A lent body in the list: what it is, its skill, and whose.</summary>
public sealed class TeamRentalBodyPlate : Component
{
    private const int TRADITIONED = 1;

    [SceneData]
    private IconParts m_icon_parts = null!;

    [SceneData]
    private RectTransform m_skill_layout_parent = null!;

    [SceneData]
    private Image m_trophy_sprite = null!,
        m_trophy_name = null!;

    [SceneData]
    private Label m_text_user_name = null!,
        m_text_body_name = null!;
    /// <summary>
    /// Null until the first body with a skill is shown, then kept and changed for later ones.
    /// </summary>
    private SkillLayout? m_skill_layout;
    private Action? m_on_click;

    public void SetBody(UserRegistedBody lent, Action on_click)
    {
        // The icon's callback goes through OnClicked, which reads this field at the tap, so a row
        // that is filled again answers with the newest action.
        m_on_click = on_click;
        // A missing member or profile isn't an error: the name becomes empty and the trophy id 0.
        UserProfile? owner = lent.teamMember?.userProfile;
        m_text_user_name.Text = owner?.name ?? "";
        int trophy = owner?.userDisplayData?.trophyId ?? 0;
        MenuUtility.LoadTrophySprite(m_trophy_sprite, trophy, IconSpriteType.Small);
        MenuUtility.LoadTrophyNameSprite(m_trophy_name, trophy, IconSpriteType.Large);
        if (lent.registedBodyItem is not { } body)
            return;
        m_text_body_name.Text = MenuUtility.GetItemName(body.itemId) ?? "";
        MenuUtility.SetupIcon(
            m_icon_parts,
            MenuUtility.ItemIconType.Rarity,
            instance_id: 0,
            body.itemId,
            body.rarity,
            pit: -1,
            text: "",
            is_checked: false,
            is_active: true,
            _ => OnClicked(),
            awakened_rank: MenuUtility.GetAwakenedSkillRank(body)
        );
        // Only the first skill is shown. A null or empty list gives null, and the whole skill area
        // is then hidden, so that no skill of an earlier body stays visible.
        BodySkillSlot? skill = MenuUtility.GetItemBodySkillSlotList(body.itemId, body.bodySkillList)?.FirstOrDefault();
        m_skill_layout_parent.GameObject.SetActive(skill is not null);
        if (skill is null)
            return;
        // Covers a layout not yet made as well as one already destroyed. A living one is changed
        // instead, or a second would be put under the same parent.
        if (!m_skill_layout.IsAlive())
            m_skill_layout = SkillLayout.Instantiate(
                new SkillLayout.Arg(skill.bodySkillId, m_skill_layout_parent, skill.status == TRADITIONED, is_small: true)
            );
        else
            m_skill_layout.ChangeSkill(skill.bodySkillId, skill.status == TRADITIONED, is_ban: false, on_click: null);
    }

    public void OnClicked() => m_on_click?.Invoke();
}

/// <summary>The body that the player lends, or the empty place for it.</summary>
public sealed class MenuTeamRentalBodySelectedBodyPanel : Component
{
    [SceneData]
    private IconParts m_icon_parts = null!;

    [SceneData]
    private Label m_text_body_name = null!,
        m_text_choose = null!;

    public Action? OnClickSelectIcon { get; set; }

    /// <summary>
    /// Null is a normal value and means that nothing is lent: the panel then shows the category
    /// icon and asks the player to choose.
    /// </summary>
    public void SetBody(Item? body)
    {
        m_text_body_name.Text = body is null
            ? TextTable.GetText("TEXT_ID_TEAMREPAIR_RENTAL_NONE")
            : MenuUtility.GetItemName(body.itemId) ?? "";
        m_text_choose.Text = TextTable.GetText(body is null ? "TEXT_ID_UI_CHOOSE_BODY" : "TEXT_ID_CHANGE");
        if (body is null)
            MenuUtility.SetupIconPartsCategory(m_icon_parts, Definitions.PositionId.BODY);
        else
            MenuUtility.SetupIcon(
                m_icon_parts,
                MenuUtility.ItemIconType.Rarity,
                body.instanceItemId,
                body.itemId,
                body.rarity,
                pit: -1,
                text: "",
                is_checked: false,
                is_active: true,
                static _ => { },
                flag_default_click_action: false
            );
        // The tap is taken here and not by the icon, whose own callback is left empty, so the
        // filled and the empty place react alike. GetOrAddComponent keeps a repeated SetBody from
        // adding another button.
        m_icon_parts.GameObject.GetOrAddComponent<ButtonEx>().Clicked.SetListener(OnClicked);
    }

    public void OnClicked() => OnClickSelectIcon?.Invoke();
}
