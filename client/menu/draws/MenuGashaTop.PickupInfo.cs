/*
 * Fills the info panel of one featured item: stars, name, skills, chassis marks, attribute, effect
 * and series logo. updateViewPickupInfo takes the item, passes the groups to small Show methods
 * and falls back on the written description when the skill and customization lines have nothing to
 * say. Pictures asked for while the panel is hidden are counted in m_pickup_loads, and
 * m_pickup_run tells whether an answer still belongs to the present run. The awakening animation
 * takes two steps: the rank is kept in m_awakened_rank here, and ShowAwakenedRank hands it to the
 * animator later.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What the featured item in front can do.
public sealed partial class MenuGashaTop
{
    [SceneData]
    private Image[] m_image_pickup_rarity = [];

    [SceneData]
    private Image[] m_image_pickup_rarity_ef = [];

    /// <summary>
    /// Entry 0 is the common star, entry 1 the one used from HighIconRarity on.
    /// </summary>
    [SceneData]
    private Sprite[] m_sprite_pickup_rarity = [];

    [SceneData]
    private Image m_image_pickup_attribute = null!;

    [SceneData]
    private Label m_text_pickup_parts_name = null!;

    [SceneData]
    private GameObject m_obj_pickup_body_skill = null!;

    [SceneData]
    private Label m_text_pickup_body_skill = null!;

    [SceneData]
    private GameObject m_obj_pickup_body_customize = null!;

    [SceneData]
    private Label m_text_pickup_customize = null!;

    /// <summary>
    /// Its length decides how many skills can be seen; the images and labels that go with it may be
    /// shorter.
    /// </summary>
    [SceneData]
    private GameObject[] m_obj_pickup_awakening = [];

    [SceneData]
    private Image[] m_image_pickup_awakening = [];

    [SceneData]
    private Label[] m_text_pickup_awakening = [];

    /// <summary>
    /// Indexed by the rank itself: rank 2 takes entry 2.
    /// </summary>
    [SceneData]
    private Sprite[] m_sprite_pickup_awakening = [];

    [SceneData]
    private GameObject m_obj_pickup_propriety_chassis = null!;

    [SceneData]
    private GameObject[] m_obj_pickup_propriety_chassis_on = [];

    [SceneData]
    private GameObject[] m_obj_pickup_propriety_chassis_off = [];

    [SceneData]
    private GameObject m_obj_pickup_info = null!;

    [SceneData]
    private Label m_text_pickup_info = null!;

    [SceneData]
    private Animator m_animator_awakening = null!;

    [SceneData]
    private GameObject m_obj_series_logo = null!;

    [SceneData]
    private Image m_image_series_logo = null!;
    /// <summary>
    /// -1 for an item without an unopened-parts record; from 1 on the animator's object is switched
    /// on.
    /// </summary>
    private int m_awakened_rank;

    private void updateViewPickupInfo(PickupItem item)
    {
        // Name, skills, chassis and effect are looked up by the item's own id, description and
        // attribute by the converted one.
        int id = item.itemId,
            parts_id = MenuUtility.ConvertUnopenedPartsIDtoPartsID(id);
        ItemUnopenedPartsParamMaster? wrapped = MenuUtility.GetItemUnopendedPartsParamMaster(id);
        ShowStars(item.rarity);
        m_text_pickup_parts_name.Text = MenuUtility.GetItemName(id) ?? "";
        m_text_pickup_parts_name.Transform.Parent?.GetComponent<TextName>()?.UpdateView();
        int body_skill = MenuUtility.GetDefaultBodySkillId(id);
        bool says_more = ShowLine(
            m_obj_pickup_body_skill,
            m_text_pickup_body_skill,
            body_skill >= 1 ? MenuUtility.GetBodySkillName(body_skill) : ""
        );
        string exclusive = "TEXT_ID_CUSTOM_EXCLUSIVE_" + id; // an optional text
        string customization = TextTable.GetText(exclusive);
        // A result equal to its own key counts as no text, so the line is hidden instead of
        // showing the raw key.
        says_more |= ShowLine(m_obj_pickup_body_customize, m_text_pickup_customize, customization == exclusive ? "" : customization);
        // The |= runs ShowAwakening even if says_more is true already; with || the marks of the
        // item before would stay.
        says_more |= ShowAwakening(wrapped?.defaultSkillIdList);
        ShowLine(m_obj_pickup_info, m_text_pickup_info, says_more ? "" : TextTable.GetText("TEXT_ID_ITEM_DESCRIPTION_" + parts_id));
        ShowChassis(StatusUtility.CheckChassisType(id));
        // The callback has nothing to do itself; it is there so that AwaitPicture can count this
        // load too.
        MenuUtility.LoadAttributeIconSprite(
            m_image_pickup_attribute,
            MenuUtility.GetItemAttribute(parts_id),
            on_finished: AwaitPicture<Sprite?>(static _ => { })
        );
        m_awakened_rank = wrapped is null ? -1 : MenuUtility.GetAwakenedSkillRank(wrapped);
        // Back to -1 until ShowAwakenedRank sets the real rank, so the animation does not start
        // with the panel.
        m_animator_awakening.SetInt("AwakeningRank", -1);
        m_animator_awakening.GameObject.SetActive(m_awakened_rank >= 1);

        int effect = MenuUtility.GetItemEffectId(id);
        m_icon_parts_effect.SetEffect(effect);
        m_obj_pickup_ef.SetActive(effect < 1);
        // Off until the load reports a logo; an item without one would otherwise keep that of the
        // item before.
        m_obj_series_logo.SetActive(false);
        LoadSeriesGashaSprite(m_image_series_logo, id, AwaitPicture<bool>(has_logo => m_obj_series_logo.OrNull()?.SetActive(has_logo)));
    }

    /// <summary>A panel that is still hidden comes with this picture: else it would begin with the one of the campaign before.</summary>
    private Action<T> AwaitPicture<T>(Action<T> on_loaded)
    {
        if (m_obj_pickup_base.ActiveSelf)
            return on_loaded;
        // The closure keeps the run it was made in. A load from run 4 that arrives in run 5 leaves
        // the counter alone, which by then counts for run 5.
        int run = m_pickup_run;
        m_pickup_loads++;
        return loaded =>
        {
            on_loaded(loaded);
            if (run == m_pickup_run)
                m_pickup_loads--;
        };
    }

    private void ShowStars(int rarity) => ShowStars(rarity, m_sprite_pickup_rarity, m_image_pickup_rarity, m_image_pickup_rarity_ef);

    /// <summary>One star a rarity; from the highest on special ones.</summary>
    internal static void ShowStars(int rarity, Sprite[] pictures, params Image[][] rows)
    {
        // With no pictures at hand this is null, and the images keep the sprite they have.
        Sprite? star = pictures.ElementAtOrDefault(rarity >= MenuGashaManager.HighIconRarity ? 1 : 0);
        foreach (Image[] row in rows)
            for (int i = 0; i < row.Length; i++)
            {
                if (star is not null)
                    row[i].Sprite = star;
                // Rarity 3 in a row of five lights images 0 to 2 and hides 3 and 4.
                row[i].GameObject.SetActive(i < rarity);
            }
    }

    private static bool ShowLine(GameObject? line, Label? label, string text)
    {
        line.OrNull()?.SetActive(text.Length > 0);
        if (label.IsAlive())
            label.Text = text;
        return text.Length > 0;
    }

    private bool ShowAwakening(List<int>? skills)
    {
        bool any = false;
        for (int i = 0; i < m_obj_pickup_awakening.Length; i++)
        {
            // A missing list, a list shorter than the row and a skill without master data end in
            // rank 0, which hides the mark.
            int skill = skills?.ElementAtOrDefault(i) ?? 0,
                rank = skill > 0 ? MasterDataHolder.MasterDataAwakeningSkill?.GetData(skill)?.skillRank ?? 0 : 0;
            m_obj_pickup_awakening[i].SetActive(rank > 0);
            if (rank <= 0)
                continue;
            any = true;
            if (i < m_image_pickup_awakening.Length && rank < m_sprite_pickup_awakening.Length)
                m_image_pickup_awakening[i].Sprite = m_sprite_pickup_awakening[rank];
            if (i < m_text_pickup_awakening.Length)
                m_text_pickup_awakening[i].Text = MenuUtility.GetAwakeningSkillName(skill);
        }
        return any;
    }

    private void ShowChassis(List<bool> fits)
    {
        m_obj_pickup_propriety_chassis.SetActive(true);
        // Three states a slot: fits = [true, false] with three slots gives on, off, and neither
        // for the third, about which nothing is known.
        for (int i = 0; i < m_obj_pickup_propriety_chassis_on.Length; i++)
            m_obj_pickup_propriety_chassis_on[i].SetActive(fits.ElementAtOrDefault(i));
        for (int i = 0; i < m_obj_pickup_propriety_chassis_off.Length; i++)
            m_obj_pickup_propriety_chassis_off[i].SetActive(i < fits.Count && !fits[i]);
    }

    /// <summary>After the stars have come in.</summary>
    private void ShowAwakenedRank()
    {
        // Does nothing while the row moves or when updateViewPickupInfo has left the animator's
        // object off.
        if (!m_flag_move && m_animator_awakening.OrNull()?.IsActiveAndEnabled == true)
            m_animator_awakening!.SetInt("AwakeningRank", m_awakened_rank);
    }
}
