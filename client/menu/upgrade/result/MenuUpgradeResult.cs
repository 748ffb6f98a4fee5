/*
 * Shows the outcome of a customize, a strengthening, a bulk or an awakening, and reports what the
 * player wants next. ChangeScene, AddScene and OpenScene pass on a SceneArgs record, and
 * OnInitializeEnd picks the Show method that fits its type. Each of these settles the no-change
 * text first and then calls Show, directly or through ShowLevel, for picture, title, costs and
 * sound. Both buttons end in Close, with the answer held in m_on_ok or m_on_remodel; it plays the
 * closing animation, closes the scene and then calls OnFinished.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

/// <summary>What came of making a part better: the grade or level, what has changed, and what it took.</summary>
[SceneBehaviour]
public sealed partial class MenuUpgradeResult : Component
{
    public enum ResultType
    {
        Invalid,
        Customize,
        Awakening,
        Bulk,
    }

    /// <summary>What the player wants next.</summary>
    [Flags]
    public enum Answer
    {
        /// <summary>
        /// Being 0, this can't be tested with UpgradeAnswers.Is, which would give false; compare
        /// with == instead.
        /// </summary>
        Ok = 0,
        GoOn = 1,
        Again = 2,
        /// <summary>
        /// This and Retry are only added to Again, in Close; they tell how the next roll is to be
        /// made.
        /// </summary>
        RateUp = 4,
        Retry = 8,
    }

    /// <summary>
    /// A record, so that the scene methods can add the handler with a copy that keeps its derived
    /// type, on which OnInitializeEnd switches.
    /// </summary>
    public abstract record SceneArgs
    {
        public Action<Answer>? OnFinished { get; init; }
    }

    /// <param name="Slot">With its new grade; 0 = it didn't work.</param>
    public sealed record CustomizeArgs(
        List<StatusViewInfo> Before,
        List<StatusViewInfo> After,
        CustomizeSlot Slot,
        int Tries,
        List<SimpleItem> Costs
    ) : SceneArgs
    {
        /// <summary>The grade was rolled again, and can be once more from here.</summary>
        public ResetOffer? Again { get; init; }
    }

    public sealed record ResetOffer(
        Customize Customize,
        List<CustomizeEvent> Events,
        List<CustomizeWeightUpItem> WeightUpItems,
        CustomizeResetCardMaster Card
    );

    /// <summary>
    /// OldLevel is passed apart because Slot already has the new level; the title names both.
    /// </summary>
    public sealed record StrengthenArgs(
        List<StatusViewInfo> Before,
        List<StatusViewInfo> After,
        int OldLevel,
        CustomizeSlot Slot,
        List<SimpleItem> Costs
    ) : SceneArgs;

    /// <summary>
    /// IsCustomize is false for a bulk strengthening, which has no failures to tell of.
    /// </summary>
    public sealed record BulkArgs(bool IsCustomize, List<SlotResult> Results, List<SimpleItem> Costs) : SceneArgs
    {
        /// <summary>Slots whose turn never came.</summary>
        public int Untried { get; init; }
    }

    public sealed record AwakeningArgs(int SkillRank, int SkillId, int NextLevel, int PreviousLevel) : SceneArgs;

    public sealed record SlotResult(CustomizeSlot Slot, List<StatusViewInfo> Before, List<StatusViewInfo> After, int OldLevel)
    {
        public int Tries { get; init; }
        public bool IsRateUp { get; init; }
    }

    private const int BEST_RESULT = 3;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_title = null!;

    /// <summary>Failure, the three grades, and a higher level.</summary>
    [SceneData]
    private GameObject[] m_result_obj = [];

    /// <summary>For the best grade and the highest level.</summary>
    [SceneData]
    private GameObject m_light = null!;

    [SceneData]
    private RectTransform m_obj_skill = null!;

    /// <summary>What an awakening skill does now.</summary>
    [SceneData]
    private Label m_text_effect = null!;

    [SceneData]
    private Label m_text_no_change = null!;

    [SceneData]
    private ConsumptionKits m_kits = null!;

    [SceneData]
    private GameObject m_obj_kits = null!;

    [SceneData]
    private GameObject m_obj_again = null!;

    [SceneData]
    private SpendLayout m_spend_layout = null!;

    [SceneData]
    private Label m_text_card_name = null!;

    [SceneData]
    private Label m_text_card_count = null!;

    [SceneData]
    private Image m_image_card = null!;

    [SceneData]
    private CheckBoxLayout m_check_box_retry_flag = null!;

    [SceneData]
    private Label m_text_retry_flag = null!;

    [SceneData]
    private ButtonEx m_button_remodel = null!,
        m_button_ok = null!;

    [SceneData]
    private TextTableText m_text_remodel = null!;

    [SceneData]
    private TextTableText m_text_ok = null!;

    private SceneObject m_scene_object = null!;
    private Action<Answer>? m_on_finished;
    /// <summary>
    /// The first two are what the player has set for the next roll, and Close turns them into flags
    /// of the answer. The third lets only the first tap close the dialog.
    /// </summary>
    private bool m_flag_rateup_item,
        m_is_retry_checked,
        m_is_closing;
    /// <summary>
    /// At first the OK button wants nothing more and the other one goes on. ShowCustomize swaps the
    /// two when a grade was rolled again.
    /// </summary>
    private Answer m_on_ok,
        m_on_remodel = Answer.GoOn;

    /// <summary>In place of the scene that asks for it.</summary>
    public static void ChangeScene(SceneArgs args, Action<Answer>? on_finished) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UpgradeResult, args with { OnFinished = on_finished });

    /// <summary>Over the scene that asks for it.</summary>
    public static void AddScene(SceneArgs args, Action<Answer>? on_finished) =>
        SceneStock.GetActiveSceneObject()?.AddSelfControlScene(SceneID.UpgradeResult, args with { OnFinished = on_finished });

    /// <summary>
    /// An awakening leaves nothing to choose, so the answer is dropped and on_finished is just
    /// called.
    /// </summary>
    public static void OpenScene(int skill_rank, int skill_id, int next_skill_level, int prev_skill_level, Action? on_finished) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(
                SceneID.UpgradeResult,
                new AwakeningArgs(skill_rank, skill_id, next_skill_level, prev_skill_level) { OnFinished = _ => on_finished?.Invoke() }
            );

    /// <summary>Adds what so many tries of a customize take.</summary>
    public static void CalcCustomizeBulkConsumptionKits(List<SimpleItem> items, Customize select_customize, int customize_exec_count)
    {
        // A customize that takes 3 of a kit passes 12 to AddTo for 4 tries. The caller's list is
        // the target, so several customizes can be summed up in it.
        foreach (SimpleItem kit in select_customize.consumeItemList)
            MenuUpgradeList.AddTo(items, kit.itemId, kit.rarity, kit.quantity * customize_exec_count);
    }

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        // Without a SceneArgs as first argument there is no handler, and Close still works.
        m_on_finished = (arg.FirstOrDefault() as SceneArgs)?.OnFinished;
        // Both are off before the switch, since only ShowCustomize, with Offer, brings them back.
        m_obj_again.SetActive(false);
        m_button_remodel.GameObject.SetActive(false);
        switch (arg.FirstOrDefault())
        {
            case CustomizeArgs one:
                ShowCustomize(one);
                break;
            case StrengthenArgs one:
                ShowStrengthen(one);
                break;
            case BulkArgs all:
                ShowBulk(all);
                break;
            case AwakeningArgs skill:
                ShowAwakening(skill);
                break;
        }
        m_animator.Play("CM_Dialog_In");
    }

    /// <summary>
    /// The part that all outcomes share. Picture is an index into m_result_obj: 0 for failure, 1 to
    /// 3 for the grades, 4 for a level. Set m_text_no_change before the call, because the light
    /// depends on whether it is shown.
    /// </summary>
    private void Show(int picture, string title, List<SimpleItem> costs, int sound)
    {
        for (int i = 0; i < m_result_obj.Length; i++)
            m_result_obj[i].SetActive(i == picture);
        // A best grade that changed no value gets no light.
        m_light.SetActive(picture == BEST_RESULT && !m_text_no_change.GameObject.ActiveSelf);
        m_text_title.Text = title;
        m_obj_kits.SetActive(costs.Count > 0);
        // Sorted into a new list, so the caller's own keeps its order.
        m_kits.ChangeInfo([.. costs.OrderBy(static cost => cost.itemId)], is_possession_disp: false);
        SoundUtility.PlayMenuSE(sound);
    }

    private const int PICTURE_LEVEL = 4;

    /// <summary>Nothing comes after the highest one: it is told as the best grade is.</summary>
    private void ShowLevel(string title, List<SimpleItem> costs, bool is_highest)
    {
        Show(
            PICTURE_LEVEL,
            is_highest ? title + "\n" + TextTable.GetText("TEXT_ID_LV_MAX") : title,
            costs,
            is_highest ? OutGame_SE.Customizing_modify_Success_Super : OutGame_SE.Customizing_modify_Level_Up
        );
        // Has to follow Show, which has just switched the light off because picture 4 isn't the
        // best grade.
        m_light.SetActive(is_highest);
    }

    private static string Tries(int tries) => TextTable.GetText("TEXT_ID_CUSTOMIZE_BULK_COUNT", tries);

    private void ShowCustomize(CustomizeArgs one)
    {
        // The grade is also the picture's index: 0 shows the failure, 2 the second grade.
        int grade = one.Slot.result;
        // ShowChanges adds the rows as well as telling whether there are any, so it must run only
        // once.
        bool has_changed = ShowChanges(m_obj_skill, one.Before, one.After),
            is_reset = one.Again is not null,
            has_more = grade is > 0 and < BEST_RESULT;
        m_text_no_change.GameObject.SetActive(!has_changed);
        // The title for no effect is kept for another roll that changed nothing and can still get
        // better. A first customize tells success or failure even if no value moved.
        string title =
            is_reset && !has_changed && has_more
                ? TextTable.GetText("TEXT_ID_CUSTOMIZE_RESULT_NONE", one.Tries)
                : TextTable.GetText(grade > 0 ? "TEXT_ID_CUSTOMIZE_SUCCESS" : "TEXT_ID_CUSTOMZE_FAILURE") + "\n" + Tries(one.Tries);
        // The sounds of the three grades have to follow Customizing_modify_Fail in order, as the
        // grade is added to it: grade 2 plays the second one after it.
        Show(grade, title, one.Costs, grade > 0 ? OutGame_SE.Customizing_modify_Fail + grade : OutGame_SE.Customizing_fail_flow);
        // After a failure or the best grade only the OK button stays, and it answers Ok.
        if (!has_more)
            return;
        m_button_remodel.GameObject.SetActive(true);
        m_text_remodel.text = "TEXT_ID_CUSTOMIZE_RESET";
        if (!is_reset)
            return;
        // After another roll the buttons change places: the OK button now rolls again, and the
        // other one leaves.
        m_on_ok = Answer.GoOn;
        // Escape moves along with leaving in the next line; otherwise it would set off another
        // roll.
        m_on_remodel = Answer.Ok;
        (m_button_ok.IsClickOnEscape, m_button_remodel.IsClickOnEscape) = (false, true);
        m_text_ok.text = "TEXT_ID_CUSTOMIZE_RESET";
        m_text_remodel.text = has_changed ? "TEXT_ID_OK" : "TEXT_ID_CANCEL"; // what has got better can't be cancelled
        // Comes last, as Offer replaces the GoOn set above by Again: the next roll is then asked
        // for from here, with its options in the answer.
        if (!has_changed)
            Offer(one.Again!);
    }

    /// <summary>The roll has changed nothing: the next one is a tap away.</summary>
    private void Offer(ResetOffer offer)
    {
        m_on_ok = Answer.Again;
        KeyTouch.Set(m_button_ok.GameObject, is_touched: false); // it spends a card at once
        m_obj_again.SetActive(true);
        m_text_card_name.Text = GetItemName(offer.Card.itemId) ?? "";
        m_text_card_count.Text = MenuWorkshopKitsSpendLayout.TextOf(offer.Card.quantity, GetConsumeItemCount(offer.Card.itemId));
        LoadConsumeIconSprite(m_image_card, offer.Card.itemId);
        // Without items that raise the chance there is nothing to toggle.
        m_spend_layout.GameObject.SetActive(offer.WeightUpItems.Count > 0);
        // Items are only needed for switching on. If they are lacking, HasRateUpItems tells the
        // player and the flag stays as it was.
        m_spend_layout.OnClickEvent = () =>
        {
            if (!m_flag_rateup_item && !MenuUpgradeCustomizePlate.HasRateUpItems(offer.WeightUpItems, 1))
                return;
            m_flag_rateup_item = !m_flag_rateup_item;
            ShowSpend();
        };
        ShowSpend();
        m_is_retry_checked = LocalData.GetInstance()?.FlagRetryCustomizeReset ?? false;
        // The assignment inside the call keeps m_is_retry_checked in step with the box; Close
        // reads it for the Retry flag.
        m_check_box_retry_flag.ChangeInfo("TEXT_ID_RETRY_CUSTOMIZE_RESET", m_is_retry_checked, is_on =>
            MenuUpgradeDialog.OnCheckedRetryCustomizeReset(m_text_retry_flag, m_is_retry_checked = is_on)
        );
        // Shows the text for the stored choice at once, before the box has been touched.
        m_text_retry_flag.ShowText(MenuUpgradeDialog.GetStringRetryCheckBox(m_is_retry_checked));

        // Used for the first drawing and after each toggle, since the flag changes what the layout
        // shows.
        void ShowSpend() =>
            m_spend_layout.ChangeInfo(
                m_flag_rateup_item,
                offer.Customize,
                offer.Events,
                offer.WeightUpItems,
                is_disp_success_rate: true,
                is_spend_item_view: true,
                is_reset: true
            );
    }

    private void ShowStrengthen(StrengthenArgs one)
    {
        // The rows are made first, because the no-change text depends on whether there are any.
        m_text_no_change.GameObject.SetActive(!ShowChanges(m_obj_skill, one.Before, one.After));
        ShowLevel(
            TextTable.GetText("TEXT_ID_STRENGTHEN_RESULT", one.OldLevel, one.Slot.customizeLevel),
            one.Costs,
            one.Slot.customizeLevel >= MenuUpgradeLevel.UPPER_LIMIT
        );
    }

    private void ShowBulk(BulkArgs all)
    {
        m_text_no_change.GameObject.SetActive(false);
        // A strengthening counts as a success throughout. For a customize with grades 2, 0 and 1
        // both flags are true; with only zeros there is just the failure.
        bool has_success = !all.IsCustomize || all.Results.Exists(static one => one.Slot.result > 0),
            has_failure = all.IsCustomize && all.Results.Exists(static one => one.Slot.result == 0);
        string title = TextTable.GetText(
            !all.IsCustomize ? "TEXT_ID_STRENGTHEN_BULK_RESULT"
            : has_success ? "TEXT_ID_CUSTOMIZE_SUCCESS"
            : "TEXT_ID_CUSTOMZE_FAILURE"
        );
        // Only for a mixed outcome: if all slots failed, the title already says so.
        if (has_success && has_failure)
            title += "\n" + GetColorText(TextTable.GetText("TEXT_ID_EXIST_FAIL_CUSTOMIZE"), "C42A1B");
        if (all.Untried > 0)
            title += "\n" + GetColorText(TextTable.GetText("TEXT_ID_UI_SLOTS_UNTRIED", all.Untried), "C42A1B");
        // A bulk lists its slots, each with its own result, in place of the single rows of changed
        // values.
        foreach (SlotResult one in all.Results)
            MenuUpgradeResultList.Instantiate(new MenuUpgradeResultList.Arg(one, all.IsCustomize, m_obj_skill));
        // Grades can differ from slot to slot, so one success is enough for the level picture
        // instead of a grade's. It also keeps the light off, as 4 isn't BEST_RESULT.
        Show(
            has_success ? PICTURE_LEVEL : 0,
            title,
            all.Costs,
            has_success ? OutGame_SE.Customizing_modify_Level_Up : OutGame_SE.Customizing_fail_flow
        );
    }

    private void ShowAwakening(AwakeningArgs skill)
    {
        // There are no values before and after to compare here, so the no-change text is simply
        // off.
        m_text_no_change.GameObject.SetActive(false);
        AwakeningSkillPlateS.Instantiate(
            new AwakeningSkillPlateS.Arg(skill.SkillRank, skill.SkillId, skill.NextLevel, 1, flag_visible_level: true, m_obj_skill)
        );
        string effect = "";
        List<StatusUtility.AwakeningTriggerSectionInfo>? sections = null;
        StatusUtility.GetAwakeningSkillStatusInfo(
            StatusUtility.AwakeningStatusType.Result,
            skill.SkillId,
            skill.NextLevel,
            skill.PreviousLevel,
            ref effect,
            ref sections
        );
        // An effect of nothing but white space becomes empty, and its label is hidden by the next
        // line.
        m_text_effect.Text = effect.Trim();
        m_text_effect.GameObject.SetActive(m_text_effect.Text.Length > 0);
        // The empty cost list makes Show hide the box with the kits.
        ShowLevel(
            TextTable.GetText("TEXT_ID_WORKSHOP_AWAKENING_STRENGTHEN_RESULT", skill.PreviousLevel, skill.NextLevel),
            [],
            skill.NextLevel >= Protocol.Definitions.Awakening.MAX_LEVEL
        );
    }

    /// <summary>A row for each value that is another now.</summary>
    internal static bool ShowChanges(RectTransform parent, List<StatusViewInfo> before, List<StatusViewInfo> after)
    {
        bool has_any = false;
        foreach (StatusViewInfo now in after)
        {
            // Matched by parameter, not by position, so the two lists may differ in order and
            // length. A parameter that wasn't there before gives null and counts as changed.
            StatusViewInfo? was = before.Find(one => one.ItemRaceParamUnits.paramUnitsId == now.ItemRaceParamUnits.paramUnitsId);
            // A Correction of 5 that is still 5 gets no row; 5 that became 7 does.
            if (was is not null && was.Correction == now.Correction)
                continue;
            has_any = true;
            MenuUpgradeResultSkillPlate.Instantiate(parent)?.ChangeInfo(was, now);
        }
        return has_any;
    }

    public void OnClickedButtonOk() => Close(m_on_ok);

    public void OnClickedButtonRemodel() => Close(m_on_remodel);

    private void Close(Answer answer)
    {
        // A second tap while the dialog closes is dropped, so the handler isn't called twice.
        if (m_is_closing)
            return;
        m_is_closing = true;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Again with the rate-up and the checked box makes 2 + 4 + 8 = 14. Other answers go out as
        // they are, even if an option is set.
        if (answer == Answer.Again)
            answer |= (m_flag_rateup_item ? Answer.RateUp : 0) | (m_is_retry_checked ? Answer.Retry : 0);
        m_animator.SetBool("FlagClose", true);
        WaitAnimation(m_animator, "CM_Dialog_Out", 0, () =>
        {
            // The scene can be gone before the animation ends; the handler isn't called then.
            if (IsDestroyed)
                return;
            // Closed before the handler runs, so what that opens next doesn't come up under a
            // dialog that is still open.
            m_scene_object.CloseSelfScene();
            m_on_finished?.Invoke(answer);
        });
    }
}

internal static class UpgradeAnswers
{
    /// <summary>
    /// One common flag is enough: for an answer of 14 and a wanted Retry, 14 &amp; 8 is 8, so this
    /// is true.
    /// </summary>
    public static bool Is(this MenuUpgradeResult.Answer answer, MenuUpgradeResult.Answer wanted) => (answer & wanted) != 0;
}
