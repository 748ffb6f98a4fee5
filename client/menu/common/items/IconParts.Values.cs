/*
 * Keeps the icon's displayed state in plain fields, so it can be set and read while no visual
 * exists. Each setter stores the value first and then passes it on if a live slave is there, and
 * the getters answer from the fields alone. SetIcon runs these setters in a fixed order, both for
 * a slave that exists and to fill one just made, because several slave setters read what earlier
 * ones left behind. Equal values are passed on too, so assigning the same value again repeats the
 * slave's work.
 */
namespace Tavrin.Client.Menu;

// Values stay here when there is nothing to show them yet.
public sealed partial class IconParts
{
    /// <summary>
    /// -1 is no item. The slave starts at the same number and loads no common picture while its id
    /// is below 0.
    /// </summary>
    private int m_icon_id = -1;
    /// <summary>
    /// Starts at 0, which is a real frame and not none, so an icon with an item asks for frame
    /// picture 0 unless told otherwise.
    /// </summary>
    private int m_frame;
    private int m_attribute;
    private int m_pit = -1;
    private string m_text = "";
    private bool m_is_text;
    private string m_bg_text = "";
    private bool m_is_bg_text;
    private int m_mark = -1;
    private int m_upgrade_level;
    private bool m_is_upgrade_level;
    private bool m_is_checked;
    private bool m_is_active = true;
    /// <summary>
    /// SetIcon has no argument for this one, so TransferToSlave hands it over separately, after
    /// SetIcon.
    /// </summary>
    private bool m_is_frame = true;
    /// <summary>
    /// Sent to the slave again in OnEnabled. The awakened badge needs a rank above 0, so -1 and 0
    /// both hide it.
    /// </summary>
    private int m_awakening_rank = -1;
    private int m_awakening_soul_group_id;
    private int m_awakening_soul_rank;
    private int m_awakening_soul_skill_no = -1;
    private bool m_is_laser_parts;
    private bool m_is_rental;
    private bool m_is_require;
    private BanType m_ban;
    private string m_style_pt = "";
    private bool m_is_style_pt_color;

    /// <summary>
    /// Assign this before the pictures, since the slave checks its id when it loads them. Changing
    /// between boxed and unboxed items has to go through SetIcon, which compares the old id with
    /// the new one before this setter overwrites it and then replaces the template.
    /// </summary>
    public int IconId
    {
        get => m_icon_id;
        set
        {
            m_icon_id = value;
            if (Slave is { } slave)
                slave.IconId = value;
        }
    }

    /// <summary>-1 = none.</summary>
    public int Frame
    {
        get => m_frame;
        set
        {
            m_frame = value;
            if (Slave is { } slave)
                slave.Frame = value;
        }
    }
    /// <summary>
    /// 0 is none and clears the attribute picture.
    /// </summary>
    public int Attribute
    {
        get => m_attribute;
        set
        {
            m_attribute = value;
            if (Slave is { } slave)
                slave.Attribute = value;
        }
    }

    /// <summary>The machine slot that uses the part; -1 = none.</summary>
    public int Pit
    {
        get => m_pit;
        set
        {
            m_pit = value;
            if (Slave is { } slave)
                slave.Pit = value;
        }
    }
    /// <summary>
    /// Text also switches the caption on or off by its length, so IsText must come after it to have
    /// the last word: "A" and then IsText = false ends hidden, the other way round it ends shown.
    /// </summary>
    public string Text
    {
        get => m_text;
        set
        {
            m_text = value;
            if (Slave is { } slave)
                slave.Text = value;
        }
    }
    public bool IsText
    {
        get => m_is_text;
        set
        {
            m_is_text = value;
            if (Slave is { } slave)
                slave.IsText = value;
        }
    }
    public string BgText
    {
        get => m_bg_text;
        set
        {
            m_bg_text = value;
            if (Slave is { } slave)
                slave.BgText = value;
        }
    }
    /// <summary>
    /// The slave places its tick by whether the caption is showing at that moment, so this is
    /// assigned after IsText.
    /// </summary>
    public bool IsBgText
    {
        get => m_is_bg_text;
        set
        {
            m_is_bg_text = value;
            if (Slave is { } slave)
                slave.IsBgText = value;
        }
    }

    /// <summary>The player's own mark, by number.</summary>
    public int Mark
    {
        get => m_mark;
        set
        {
            m_mark = value;
            if (Slave is { } slave)
                slave.Mark = value;
        }
    }
    public int UpgradeLevel
    {
        get => m_upgrade_level;
        set
        {
            m_upgrade_level = value;
            if (Slave is { } slave)
                slave.UpgradeLevel = value;
        }
    }
    public bool IsUpgradeLevel
    {
        get => m_is_upgrade_level;
        set
        {
            m_is_upgrade_level = value;
            if (Slave is { } slave)
                slave.IsUpgradeLevel = value;
        }
    }
    public bool IsChecked
    {
        get => m_is_checked;
        set
        {
            m_is_checked = value;
            if (Slave is { } slave)
                slave.IsChecked = value;
        }
    }
    /// <summary>
    /// The style mark's shadow is decided from this when StylePoint arrives, so SetIcon assigns it
    /// earlier.
    /// </summary>
    public bool IsActive
    {
        get => m_is_active;
        set
        {
            m_is_active = value;
            if (Slave is { } slave)
                slave.IsActive = value;
        }
    }
    public bool IsFrame
    {
        get => m_is_frame;
        set
        {
            m_is_frame = value;
            if (Slave is { } slave)
                slave.IsFrame = value;
        }
    }
    public int AwakeningRank
    {
        get => m_awakening_rank;
        set
        {
            m_awakening_rank = value;
            if (Slave is { } slave)
                slave.AwakeningRank = value;
        }
    }
    /// <summary>
    /// The slave acts only on values above 0; anything lower leaves the picture as it is.
    /// </summary>
    public int AwakeningSoulGroupId
    {
        get => m_awakening_soul_group_id;
        set
        {
            m_awakening_soul_group_id = value;
            if (Slave is { } slave)
                slave.AwakeningSoulGroupId = value;
        }
    }
    public int AwakeningSoulRank
    {
        get => m_awakening_soul_rank;
        set
        {
            m_awakening_soul_rank = value;
            if (Slave is { } slave)
                slave.AwakeningSoulRank = value;
        }
    }
    public int AwakeningSoulSkillNo
    {
        get => m_awakening_soul_skill_no;
        set
        {
            m_awakening_soul_skill_no = value;
            if (Slave is { } slave)
                slave.AwakeningSoulSkillNo = value;
        }
    }
    public bool IsLaserParts
    {
        get => m_is_laser_parts;
        set
        {
            m_is_laser_parts = value;
            if (Slave is { } slave)
                slave.IsLaserParts = value;
        }
    }
    public bool IsRental
    {
        get => m_is_rental;
        set
        {
            m_is_rental = value;
            if (Slave is { } slave)
                slave.IsRental = value;
        }
    }
    public bool IsRequire
    {
        get => m_is_require;
        set
        {
            m_is_require = value;
            if (Slave is { } slave)
                slave.IsRequire = value;
        }
    }
    public BanType Ban
    {
        get => m_ban;
        set
        {
            m_ban = value;
            if (Slave is { } slave)
                slave.Ban = value;
        }
    }

    /// <summary>What the part gives the machine's style: a text or a text id.</summary>
    public string StylePoint
    {
        get => m_style_pt;
        set
        {
            m_style_pt = value;
            if (Slave is { } slave)
                slave.StylePt = value;
        }
    }

    /// <summary>Coloured by attribute.</summary>
    public bool IsStylePtColor
    {
        get => m_is_style_pt_color;
        set
        {
            m_is_style_pt_color = value;
            // No colour is sent as attribute 0, which the slave turns into white. The attribute is
            // read at this moment, so Attribute has to be set before.
            Slave?.ChangeStylePtColor(value ? m_attribute : 0);
        }
    }
}
