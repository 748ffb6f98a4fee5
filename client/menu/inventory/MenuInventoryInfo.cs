/*
 * Opens a panel with the details of one item in front of a blurred picture. Instantiate checks the
 * request, makes the widget and hands over to Apply, which builds a MenuStatusMain inside the
 * panel and keeps the content hidden until the picture is ready. Close plays the closing animation
 * and destroys the object, and OnDestroyed then clears the static IsExist and tells the opener
 * through OnFinished. IsExist is what stops a second panel, so it has to stay true from creation
 * to destruction.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

/// <summary>All about one item, over whatever is on the screen. There is never more than one.</summary>
public sealed partial class MenuInventoryInfo : Component
{
    public const string RESOURCE_PATH = "Menu/Inventory/MenuInventoryInfo";

    /// <summary>Where it was opened from.</summary>
    public enum InfoType
    {
        Inventory,
        Icon,
        SectionAdvice,
        Num,
    }

    public sealed class Arg(InfoType info_type, MenuUtility.ItemInfo? item_info)
    {
        public InfoType InfoType => info_type;
        public MenuUtility.ItemInfo? ItemInfo => item_info;
        public List<CustomizeInstance>? CustomizeInstance { get; set; }
        public List<BodySkillSlot>? BodySkillSlotList { get; set; }
        public List<MachineDressUp>? DressUpList { get; set; }
        public List<AwakeningSkillSlot>? AwakeningSkillList { get; set; }
        public int StyleOverLimitCount { get; set; } = -1;
        public RectTransform? Parent { get; set; }

        /// <summary>The player wants to go where an evolution item can be had.</summary>
        public EventList<(MenuUtility.EvolutionAvailableItemObtainType type, int param1, int param2)> OnEvolutionItem { get; } = new();

        /// <summary>Once, when the panel has gone.</summary>
        public Action? OnFinished { get; set; }
    }

    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private RawImage m_back_image = null!;

    [SceneData]
    private RectTransform m_obj_info = null!;

    private Arg m_arg = null!;
    private MenuStatusMain? m_status;

    public static bool IsExist { get; private set; }

    /// <summary>
    /// Gives null when a panel is already open, no item is given, the item has no panel, or the
    /// widget can't be made. Make stands last in the condition, so a refused request creates
    /// nothing, and IsExist is set only after it succeeded, so a failure doesn't block the next
    /// try.
    /// </summary>
    public static MenuInventoryInfo? Instantiate(Arg? arg)
    {
        if (
            IsExist
            || arg?.ItemInfo is not { } item
            || !CheckEnableInventoryInfoItem(item.ItemId)
            || Widget.Make<MenuInventoryInfo>(RESOURCE_PATH) is not { } made
        )
            return null;
        IsExist = true;
        made.Apply(arg, item);
        return made;
    }

    /// <summary>Some items say everything on their icon.</summary>
    public static bool CheckEnableInventoryInfoItem(int item_id) =>
        ItemID.GetCategory(item_id) switch
        {
            CATEGORY_COURSE_SECTION => ItemID.GetSubCategory(item_id)
                is SUB_CATEGORY_COURSE_SECTION_3_LANE
                    or SUB_CATEGORY_COURSE_SECTION_5_LANE
                    or SUB_CATEGORY_COURSE_SECTION_BACK_GROUND_3_LANE
                    or SUB_CATEGORY_COURSE_SECTION_BACK_GROUND_5_LANE,
            CATEGORY_CONSUME_ITEM => !MenuUtility.CheckSubCategoryGats(item_id),
            CATEGORY_MONEY => ItemID.GetSubCategory(item_id) == SUB_CATEGORY_MONEY_PREFECTURE_EXP,
            _ => true,
        };

    private void Apply(Arg arg, MenuUtility.ItemInfo item)
    {
        m_arg = arg;
        // Both stay off until the callback below has the picture; without this the panel would
        // show before its background.
        m_obj_base.SetActive(false);
        m_back_image.Enabled = false;
        this.PlaceBelow(arg.Parent.OrNull() ?? DialogRoot.GetInstance?.RectTransform);
        // Num has no case of its own and is shown like SectionAdvice.
        var status = new MenuStatusMain.Arg(
            arg.InfoType switch
            {
                InfoType.Inventory => MenuStatusMain.SceneType.InventoryInfo,
                InfoType.Icon => MenuStatusMain.SceneType.HoldIconInfo,
                _ => MenuStatusMain.SceneType.SectionAdvice,
            },
            item,
            item_info_compare: null,
            m_obj_info
        )
        {
            CustomizeInstance = arg.CustomizeInstance,
            BodySkillSlotList = arg.BodySkillSlotList,
            DressUpList = arg.DressUpList,
            AwakeningSkillList = arg.AwakeningSkillList,
            StyleOverLimitCount = arg.StyleOverLimitCount,
        };
        status.OnClickedButtonTab.AddListener(UpdateViewType);
        // The panel only passes the wish on. Whoever opened it decides whether to go there and
        // whether to close the panel.
        status.OnEvolutionItem.AddListener(arg.OnEvolutionItem.Invoke);
        m_status = MenuStatusMain.Instantiate(status);
        BlurImage.StartGenerate(GameObject).OnGenerated = (picture, extent) =>
        {
            m_back_image.Texture = picture;
            m_back_image.Uv = new Rect(0, 0, extent.X, extent.Y);
            m_back_image.Enabled = true;
            m_obj_base.SetActive(true);
            ShowItem(item.ItemId, item.Rarity);
        };
    }

    public void OnClickedButtonClose()
    {
        Close();
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);
    }

    /// <summary>
    /// The object lives until the fade has ended. If something else has destroyed it meanwhile,
    /// only the destroying is left out and on_closed still runs.
    /// </summary>
    public void Close(Action? on_closed = null)
    {
        m_animator.SetBool("FlagClose", true);
        MenuUtility.WaitAnimation(m_animator, "CM_SceneFadeOut", 0, () =>
        {
            if (!IsDestroyed)
                Destroy(GameObject);
            on_closed?.Invoke();
        });
    }

    /// <summary>
    /// Runs however the panel is destroyed, not only through Close, so the flag can't stay set. It
    /// is cleared before OnFinished, so a listener may open the next panel at once.
    /// </summary>
    protected override void OnDestroyed()
    {
        IsExist = false;
        m_arg?.OnFinished?.Invoke();
    }
}
