/*
 * Stands the featured items of the selected campaign in depth and lets them be turned.
 * ResetPickupImages prepares the list of pictures, updateViewPickup gives each slot a place and an
 * item and starts the loads, and EnterPickup waits for these before it plays the announcement or
 * brings the panel in. MovePickup slides the pictures, rotates m_image_pickup_list to match and
 * calls updateViewPickup again. Loads finish later: m_pickup_loads counts those still out, and
 * m_pickup_run tells a callback whether its campaign is still the present one.
 */
using System.Collections;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What a campaign features: its items stand in depth, the one in front is described.
public sealed partial class MenuGashaTop
{
    /// <summary>How many items stand there: all up to four, otherwise seven of a ring.</summary>
    public enum PickupImageLayoutType
    {
        Type1,
        Type2,
        Type3,
        Type4,
        Type7,
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// Limits the pictures collected for one announcement, counted over items whose
    /// pickupDisplayFlag is set.
    /// </summary>
    private const int PickupDemoMax = 3;

    /// <summary>A campaign of this strength announces what it features.</summary>
    private const int STRONGEST = 2;

    /// <summary>The last picture of a machine stands for it.</summary>
    internal const int MACHINE_PICTURE = 2;

    /// <summary>Which place each picture takes; place 0 is in front.</summary>
    private static readonly int[][] s_places =
    [
        [0],
        [0, 4],
        [0, 2, 1],
        [0, 2, 4, 1],
        [0, 2, 5, 7, 6, 3, 1],
    ];

    [SceneData]
    private GameObject m_obj_pickup_base = null!;

    /// <summary>In place of featured items.</summary>
    [SceneData]
    private GameObject m_obj_quiet = null!;

    [SceneData]
    private RectTransform[] m_obj_pickup_pos_list = [];

    [SceneData]
    private Image m_image_pickup = null!;

    [SceneData]
    private ButtonEx[] m_button_pickup_flick = [];

    [SceneData]
    private GameObject[] m_obj_pickup_arrow = [];

    [SceneData]
    private GameObject m_obj_pickup_navi_on = null!;

    [SceneData]
    private GameObject m_obj_pickup_navi_off = null!;

    [SceneData]
    private GameObject m_obj_pickup_ef = null!;

    [SceneData]
    private IconPartsEffect m_icon_parts_effect = null!;

    [SceneData]
    private Animator m_animator_pickup_info = null!;

    [SceneData]
    private Animator m_animator_pickup_rarity = null!;

    [SceneData]
    private MenuGashaNotificationDemoFinish m_demo_pickup = null!;
    private readonly List<Image> m_image_pickup_list = [];
    /// <summary>
    /// Pictures for the announcement. An entry is null until its icon has loaded, and stays null if
    /// none comes.
    /// </summary>
    private readonly List<Sprite?> m_sprite_pickup_list = [];

    /// <summary>The pictures of all campaigns, by item: the panel is never seen without them.</summary>
    private readonly Dictionary<int, Sprite?> m_sprite_featured = [];
    private int m_select_pickup_index,
        m_pickup_loads,
        m_pickup_run;

    /// <summary>
    /// One item gives Type1 and four give Type4; 5 and 9 items both give Type7, which is index 4.
    /// Invalid is -1 and cannot index s_places, so callers rule out an empty list first.
    /// </summary>
    internal static PickupImageLayoutType LayoutOf(int count) =>
        count < 1 ? PickupImageLayoutType.Invalid : (PickupImageLayoutType)Math.Min(count - 1, (int)PickupImageLayoutType.Type7);

    /// <summary>The item that a picture shows. In the ring the last three pictures stand before the chosen one.</summary>
    internal static int ItemOf(PickupImageLayoutType layout, int slot, int selected, int count)
    {
        // In the ring, slots 4 to 6 stand for the offsets -3 to -1. With nine items and item 0 in
        // front they show items 6, 7 and 8. With five items they show 2, 3 and 4, so items 2 and 3
        // stand there twice.
        int index = slot + selected + (layout == PickupImageLayoutType.Type7 && slot > 3 ? -s_places[(int)layout].Length : 0);
        // A C# remainder keeps the sign of its left side: -3 % 5 is -3, and adding 5 before the
        // second remainder gives 2. count must be above 0.
        return (index % count + count) % count;
    }

    /// <summary>
    /// Other strengths feature nothing here, even if the campaign has a list.
    /// </summary>
    private static List<PickupItem> FeaturedOf(Lottery? campaign) =>
        campaign is { lotteryStrength: 1 or STRONGEST } ? campaign.pickupItemList : [];

    private List<PickupItem> Featured => FeaturedOf(Selected);

    private void ResetPickupImages()
    {
        StopPickup();
        // The template is left out by identity, not by position, because moves may have put it at
        // another slot. It is the source of later copies and must outlive the reset.
        foreach (Image copy in m_image_pickup_list.Where(image => image != m_image_pickup))
            Destroy(copy.GameObject);
        m_image_pickup_list.Clear();
        m_image_pickup.GameObject.SetActive(false);
        m_image_pickup_list.Add(m_image_pickup);
    }

    /// <summary>
    /// A hidden picture is placed and loaded anew by the next updateViewPickup, while a visible one
    /// is left as it is.
    /// </summary>
    private void HidePickupImages() => m_image_pickup_list.ForEach(static image => image.GameObject.SetActive(false));

    /// <summary>Pictures that still load belong to the campaign before.</summary>
    private void StopPickup()
    {
        // Callbacks of an older run return without counting down, so the counter can restart at 0
        // without being pulled below it later.
        m_select_pickup_index = m_pickup_loads = 0;
        m_pickup_run++;
    }

    private void updateViewPickup(bool flag_demo)
    {
        if (m_image_pickup_list.Count == 0)
            return;
        List<PickupItem> items = Featured;
        m_demo_pickup.Clear();
        m_obj_quiet.SetActive(items.Count == 0);
        if (items.Count == 0)
        {
            m_obj_pickup_base.SetActive(false);
            return;
        }
        if (flag_demo)
        {
            // The panel stays hidden until Enter, which follows the loads and the announcement, if
            // there is one.
            m_obj_pickup_base.SetActive(false);
            m_sprite_pickup_list.Clear();
        }
        PickupImageLayoutType layout = LayoutOf(items.Count);
        int[] places = s_places[(int)layout];
        for (int slot = 0; slot < places.Length; slot++)
            ShowPickupImage(slot, places[slot], items[ItemOf(layout, slot, m_select_pickup_index, items.Count)], flag_demo);
        for (int slot = places.Length; slot < m_image_pickup_list.Count; slot++)
            m_image_pickup_list[slot].GameObject.SetActive(false);
        OrderPickupImages(places, items.Count);
        SetMovable(m_obj_pickup_arrow, m_button_pickup_flick, items.Count > 1);
        MenuUtility.UpdateViewNavi(m_obj_pickup_navi_on, m_obj_pickup_navi_off, items.Count, m_select_pickup_index);
        updateViewPickupInfo(items[m_select_pickup_index]);
        StartRoutine(EnterPickup(flag_demo && Selected!.lotteryStrength == STRONGEST, m_pickup_run));
    }

    private void ShowPickupImage(int slot, int place_index, PickupItem item, bool flag_demo)
    {
        if (m_obj_pickup_pos_list.ElementAtOrDefault(place_index) is not { } place)
            return;
        int demo_slot = -1;
        if (flag_demo && item.pickupDisplayFlag && m_sprite_pickup_list.Count < PickupDemoMax)
        {
            // The entry is reserved now, so that the announcement keeps the order of the slots and
            // not the order in which the loads finish.
            demo_slot = m_sprite_pickup_list.Count;
            m_sprite_pickup_list.Add(null);
        }
        if (slot >= m_image_pickup_list.Count)
        {
            Image copy = Instantiate(m_image_pickup, m_image_pickup.Transform.Parent);
            copy.GameObject.SetActive(false);
            m_image_pickup_list.Add(copy);
        }
        Image image = m_image_pickup_list[slot];
        if (image.GameObject.ActiveSelf)
            return; // it has only moved
        (image.Transform.LocalPosition, image.Transform.LocalScale) = (place.LocalPosition, place.LocalScale);
        image.Sprite = m_sprite_featured.GetValueOrDefault(item.itemId);
        int run = m_pickup_run;
        // Counted before the call, so the sum holds even if the callback comes at once.
        m_pickup_loads++;
        MenuUtility.LoadIconSprite(image, item.itemId, IconSpriteType.Large, sprite =>
        {
            if (run != m_pickup_run)
                return;
            // A machine picture is counted in before this load is counted off. With one item the
            // counter goes 1, 2, 1, 0; a 0 in between would let EnterPickup go on too early.
            if (demo_slot >= 0 && sprite is not null)
                LoadMachineImage(item, sprite, demo_slot, run);
            m_pickup_loads--;
        });
    }

    /// <summary>Bodies are announced on a whole machine, if the campaign has a picture of it.</summary>
    private void LoadMachineImage(PickupItem item, Sprite icon, int demo_slot, int run)
    {
        // The icon stays as the picture for items that are not bodies, and for bodies when no
        // machine picture comes.
        m_sprite_pickup_list[demo_slot] = icon;
        int parts_id = MenuUtility.ConvertUnopenedPartsIDtoPartsID(item.itemId);
        if (ItemID.GetSubCategory(parts_id) != Definitions.Item.SUB_CATEGORY_PARTS_BODY)
            return;
        m_pickup_loads++;
        MenuUtility.LoadGashaMachineCreativeSprite(image: null, parts_id, Selected!.campaignId, MACHINE_PICTURE, sprite =>
        {
            if (run != m_pickup_run)
                return;
            if (sprite is not null)
                m_sprite_pickup_list[demo_slot] = sprite;
            m_pickup_loads--;
        });
    }

    private void OrderPickupImages(int[] places, int count)
    {
        // Each picture is put before those already handled, so the highest place ends up first and
        // place 0 last among them. For places [0, 2, 1] the sibling order becomes 2, 1, 0.
        foreach (
            Image image in m_image_pickup_list
                .Take(places.Length)
                .Zip(places)
                .OrderBy(static pair => pair.Second)
                .Select(static pair => pair.First)
        )
            image.Transform.SetAsFirstSibling();
        m_obj_pickup_ef.SetActive(true);
        // The index equals the number of pictures behind the front one: 2 for three items, 6 for
        // the full ring.
        m_obj_pickup_ef.Transform.SiblingIndex = count < 5 ? count - 1 : 6;
        m_icon_parts_effect.GameObject.SetActive(true);
        m_icon_parts_effect.Transform.SiblingIndex = 0;
    }

    /// <summary>The strongest campaigns announce their items before logo and details come in.</summary>
    private IEnumerator EnterPickup(bool flag_demo, int run)
    {
        // A changed run ends the wait too, so the routine of a campaign that was left does not
        // hang on the counter of the next one.
        while (run == m_pickup_run && m_pickup_loads > 0)
            yield return null;
        if (run != m_pickup_run)
            yield break;
        // Entries without a picture are dropped; if none is left, the panel comes in without an
        // announcement.
        List<Sprite> pictures = [.. m_sprite_pickup_list.OfType<Sprite>()];
        if (!flag_demo || pictures.Count == 0)
        {
            Enter();
            yield break;
        }
        m_demo_pickup.GameObject.SetActive(true);
        m_demo_pickup.ChangeInfo(
            MenuGashaNotificationDemoFinish.DemoType.Gahsa,
            Selected!.campaignId,
            image_name_logo: "",
            Selected.characterImageId,
            pickup_item_list: null,
            sprite_logo: null,
            sprite_chara: null,
            pictures,
            on_start: null,
            () =>
            {
                // The announcement is put away in either case, but the panel comes in only if the
                // campaign has not changed meanwhile.
                m_demo_pickup.GameObject.SetActive(false);
                if (run == m_pickup_run)
                    Enter();
            }
        );
    }

    private void Enter()
    {
        m_obj_logo.OrNull()?.SetActive(true);
        m_obj_pickup_base.SetActive(true);
        MenuUtility.WaitActiveObject(m_animator_pickup_info.GameObject, () => m_animator_pickup_info!.Play("GashaTop_info_in"));
        MenuUtility.WaitActiveObject(m_animator_pickup_rarity.GameObject, () =>
            MenuUtility.WaitAnimation(m_animator_pickup_rarity, "GashaTop_star_in", layer_index: 0, ShowAwakenedRank, flag_start: true)
        );
    }

    public void OnClickedButtonChangePickupR() => MovePickup(1);

    public void OnClickedButtonChangePickupL() => MovePickup(-1);

    private void MovePickup(int step)
    {
        List<PickupItem> items = Featured;
        // A single item has nothing to turn to, and the test also keeps LayoutOf from giving
        // Invalid.
        if (m_manager is null || m_flag_move || items.Count < 2)
            return;
        m_flag_move = true;
        int[] places = s_places[(int)LayoutOf(items.Count)];
        m_obj_pickup_ef.SetActive(false);
        m_animator_awakening.SetInt("AwakeningRank", -1);
        MoveAll(
            Enumerable
                .Range(0, Math.Min(places.Length, m_image_pickup_list.Count))
                .Select(
                    (Func<int, (RectTransform?, RectTransform?)>)(
                        slot =>
                        {
                            Image image = m_image_pickup_list[slot];
                            // Each picture heads for the place of its next slot. With three items
                            // and step 1, slot 1 goes to place 0, slot 2 to place 2 and slot 0 to
                            // place 1.
                            RectTransform? place = m_obj_pickup_pos_list.ElementAtOrDefault(
                                places[(slot - step + places.Length) % places.Length]
                            );
                            // With nine items and item 0 in front, slot 4 shows item 6. After step
                            // 1 it is slot 3 and has to show item 4, so it is hidden to make
                            // ShowPickupImage load it again. The other six keep their items.
                            if (place == null || places.Length == 7 && slot == (step > 0 ? 4 : 3)) // behind the ring it becomes another item
                            {
                                image.GameObject.SetActive(false);
                                return (null, null);
                            }
                            return (image.RectTransform, place);
                        }
                    )
                ),
            () =>
            {
                // Step 1 sends the picture of slot 0 to the last slot, step -1 brings the last one
                // to slot 0, and the rest shift by one.
                int last = Math.Min(places.Length, m_image_pickup_list.Count) - 1;
                (int from, int to) = step > 0 ? (0, last) : (last, 0);
                Image moved = m_image_pickup_list[from];
                m_image_pickup_list.RemoveAt(from);
                m_image_pickup_list.Insert(to, moved);
                // The count is added so that going back from item 0 reaches the end: (0 - 1 + 5) %
                // 5 is 4. List and index are both turned before the redraw, which then finds the
                // visible pictures already in their new slots.
                m_select_pickup_index = (m_select_pickup_index + step + items.Count) % items.Count;
                updateViewPickup(false);
                updateViewLogo(false);
                m_flag_move = false;
            }
        );
    }
}
