using System.Numerics;
using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

/// <summary>
/// An item's icon: what it shows, as plain values. The pictures (<see cref="IconPartsSlave"/>) are made when it is first shown or
/// filled, so that long lists cost little.
/// </summary>
public sealed partial class IconParts : Component, IPressLook
{
    public const string TEMPLATE_PATH = "Menu/Common/IconParts",
        TEMPLATE_PATH_UNOPENED = "Menu/Common/IconPartsUnopened";
    public const float SIZE = 128;

    /// <summary>Why a race's rules keep the part out.</summary>
    public enum BanType
    {
        Invalid,
        Parts,
        Effect,
        UseCount,
        Num,
    }

    private IconPartsSlave? m_slave;
    private IconPartsSlave? Slave => m_slave.OrNull();

    /// <summary>The player's own part; below 1 for what is none.</summary>
    public long PartsInstanceId { get; set; }

    /// <summary>A bare icon to be placed and filled.</summary>
    public static IconParts Instantiate()
    {
        var made = new GameObject(nameof(IconParts), typeof(RectTransform));
        made.RectTransform!.SetSize(new Vector2(SIZE));
        made.AddComponent<LayoutElement>().Preferred = new Vector2(SIZE);
        return made.AddComponent<IconParts>();
    }

    /// <summary>A part has got another mark: all of its icons show it.</summary>
    public static void ChangeMark(long instance_id, int mark)
    {
        foreach (GameObject root in App.Current.Scenes.Loaded.SelectMany(static scene => scene.RootObjects))
        foreach (IconParts icon in root.GetComponentsInChildren<IconParts>(true).Where(icon => icon.PartsInstanceId == instance_id))
            icon.Mark = mark;
    }

    public Image? GetImage() => Slave?.GetImage(IconPartsSlave.LoadIconType.IconImage);

    public void ShowPressed(bool is_pressed) => Slave?.IsPressed = is_pressed;

    /// <summary>A common picture in place of an item's; tells whether it was put in.</summary>
    public void LoadIconImage(string file_name, Action<bool>? on_finished) =>
        Slave?.LoadImage(IconPartsSlave.LoadIconType.IconImage, file_name, on_finished);

    public void SetActiveFalseIconImage() => Slave?.SetActiveFalse(IconPartsSlave.LoadIconType.IconImage);

    /// <summary>Boxed parts have pictures of their own, so the visual changes with the kind of item.</summary>
    /// <param name="is_bg_text">Kept for the order of arguments; <see cref="IsBgText"/> shows the caption behind.</param>
    public void SetIcon(
        int icon_id,
        int frame,
        int attribute,
        int pit,
        string text,
        bool is_text,
        string bg_text,
        bool is_bg_text,
        int mark,
        int upgrade_level,
        bool is_upgrade_level,
        int awakening_rank,
        int awakening_soul_group_id,
        int awakening_soul_rank,
        int awakening_soul_skill_no,
        bool is_laser_parts,
        bool is_checked,
        bool is_active,
        BanType ban,
        bool is_require,
        bool is_rental,
        string style_point = "",
        bool is_style_point_color = false
    )
    {
        if (Slave is { } old && IsBoxed(m_icon_id) != IsBoxed(icon_id))
        {
            Destroy(old.GameObject);
            m_slave = null;
        }
        (IconId, Frame, Attribute, Pit, Text, BgText, IsText, IsBgText) = (
            icon_id,
            frame,
            attribute,
            pit,
            text,
            bg_text,
            is_text,
            m_is_bg_text
        );
        Mark = mark;
        UpgradeLevel = upgrade_level;
        IsUpgradeLevel = is_upgrade_level;
        AwakeningRank = awakening_rank;
        AwakeningSoulGroupId = awakening_soul_group_id;
        AwakeningSoulRank = awakening_soul_rank;
        AwakeningSoulSkillNo = awakening_soul_skill_no;
        IsLaserParts = is_laser_parts;
        IsChecked = is_checked;
        IsActive = is_active;
        Ban = ban;
        IsRequire = is_require;
        IsRental = is_rental;
        IsStylePtColor = is_style_point_color;
        StylePoint = style_point;
        if (Slave is not null)
            return;
        MakeSlave();
        TransferToSlave();
    }

    private static bool IsBoxed(int icon_id) => ItemID.GetCategory(icon_id) == Definitions.Item.CATEGORY_UNOPENED;

    private void MakeSlave()
    {
        m_slave = Widget.Make<IconPartsSlave>(IsBoxed(m_icon_id) ? TEMPLATE_PATH_UNOPENED : TEMPLATE_PATH, Transform);
        OnRectChanged();
    }

    /// <summary>Drawn for 128; an icon of another size shows it smaller or larger.</summary>
    protected override void OnRectChanged()
    {
        if (Slave?.RectTransform is { } picture && RectTransform is { } own && own.Rect.Width is > 0 and var width)
            picture.LocalScale = new Vector3(width / SIZE, width / SIZE, 1);
    }

    private void TransferToSlave()
    {
        if (Slave is not { } slave)
            return;
        SetIcon(
            m_icon_id,
            m_frame,
            m_attribute,
            m_pit,
            m_text,
            m_is_text,
            m_bg_text,
            m_is_bg_text,
            m_mark,
            m_upgrade_level,
            m_is_upgrade_level,
            m_awakening_rank,
            m_awakening_soul_group_id,
            m_awakening_soul_rank,
            m_awakening_soul_skill_no,
            m_is_laser_parts,
            m_is_checked,
            m_is_active,
            m_ban,
            m_is_require,
            m_is_rental,
            m_style_pt,
            m_is_style_pt_color
        );
        slave.IsFrame = m_is_frame;
    }

    protected override void OnFirstFrame()
    {
        if (Slave is not null)
            return; // it knows all, and may be waiting for a picture that is no item's
        MakeSlave();
        TransferToSlave();
    }

    protected override void OnEnabled()
    {
        if (Slave is { } slave)
            slave.AwakeningRank = m_awakening_rank;
    }
}
