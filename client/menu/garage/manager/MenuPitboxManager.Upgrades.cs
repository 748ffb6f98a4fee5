/*
 * Sends the garage's requests that improve a part and unpacks each answer for the caller's
 * callback. Calls go through the shared m_requests together with SceneObject, the screen in front
 * at the moment of the call. A null answer stands for a request that brought nothing back, and the
 * callbacks see it as null, false, 0 or -1, depending on their types. Callbacks are optional. Some
 * customize calls also raise a reminder count, and the two awakening calls share the private
 * Awaken.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Calls that make a part better.
public sealed partial class MenuPitboxManager
{
    /// <summary>
    /// The first number names the reminder that the customize calls count up. The second is the
    /// upper end of the range that a success rate is held to before it is sent.
    /// </summary>
    private const int REMINDER_PARTS_CUSTOMIZE = 5,
        MAX_SUCCESS_RATE = 1000;

    /// <summary>
    /// One answer fills all three lists. Without an answer the callback still runs, with three
    /// nulls, so a waiting screen can go on.
    /// </summary>
    public void RequestCustomizeCustomizeList(
        long qiv_id,
        Action<List<Customize>?, List<CustomizeEvent>?, List<CustomizeWeightUpItem>?>? on_recieved
    ) =>
        m_requests.Send(SceneObject, Api.CustomizeCustomizeList, new() { instanceItemId = qiv_id }, answer =>
            on_recieved?.Invoke(answer?.customizeList, answer?.customizeEvent, answer?.customizeWeightUpItemList)
        );

    /// <summary>
    /// A null weightup_ids goes out as an empty list, so the request carries a list in either case.
    /// Without an answer the callback gets null, null and 0; the 0 by itself doesn't tell a failure
    /// from a count of 0.
    /// </summary>
    public void RequestCustomizeExecute(
        long qiv_id,
        int slot,
        int customize_id,
        List<int>? weightup_ids,
        bool retry_flag,
        Action<CustomizeSlot?, ExecuteCustomizeEffectData?, int>? on_recieved
    ) =>
        m_requests.Send(
            SceneObject,
            Api.CustomizeExecute,
            new()
            {
                instanceItemId = qiv_id,
                slot = slot,
                customizeId = customize_id,
                weightUpIds = weightup_ids ?? [],
                retryFlag = retry_flag,
            },
            answer =>
            {
                // An execution counts when the server has answered, so a failed call leaves the
                // reminder as it was.
                if (answer is not null)
                    MenuReminderManager.CountUpReminderCache(REMINDER_PARTS_CUSTOMIZE);
                // This comes after the count, so a callback that looks at the reminder finds it
                // already raised.
                on_recieved?.Invoke(answer?.customizeSlot, answer?.effect, answer?.execCount ?? 0);
            }
        );

    /// <summary>
    /// Runs the same customize customize_count times in one call, so the answer brings a list of
    /// slots and a list of counts beside the total. weightup_ids and weightup_slots are separate
    /// lists, and each is replaced by an empty one when it is null.
    /// </summary>
    public void RequestCustomizeBulk(
        long qiv_id,
        int slot,
        int customize_id,
        int customize_count,
        List<int>? weightup_ids,
        List<int>? weightup_slots,
        bool retry_flag,
        Action<List<CustomizeSlot>?, ExecuteCustomizeEffectData?, int, List<CustomizeExecCount>?>? on_recieved
    ) =>
        m_requests.Send(
            SceneObject,
            Api.CustomizeExecuteBulk,
            new()
            {
                instanceItemId = qiv_id,
                slot = slot,
                customizeId = customize_id,
                customizeCount = customize_count,
                weightUpIds = weightup_ids ?? [],
                weightUpSlots = weightup_slots ?? [],
                retryFlag = retry_flag,
            },
            answer => on_recieved?.Invoke(answer?.customizeSlotList, answer?.effect, answer?.execCount ?? 0, answer?.customizeExecCountList)
        );

    /// <summary>
    /// Takes no customize id, since a reset names just the part and the slot. The answer has the
    /// same three pieces as a single execution, so a screen can handle both with one callback.
    /// </summary>
    public void RequestCustomizeReset(
        long instance_item_id,
        int slot,
        List<int>? weight_up_item_list,
        bool retry_flag,
        Action<CustomizeSlot?, ExecuteCustomizeEffectData?, int>? on_received
    ) =>
        m_requests.Send(
            SceneObject,
            Api.CustomizeReset,
            new()
            {
                instanceItemId = instance_item_id,
                slot = slot,
                weightUpIds = weight_up_item_list ?? [],
                retryFlag = retry_flag,
            },
            answer =>
            {
                // A reset counts towards the same reminder as an execution, and under the same
                // condition.
                if (answer is not null)
                    MenuReminderManager.CountUpReminderCache(REMINDER_PARTS_CUSTOMIZE);
                on_received?.Invoke(answer?.customizeSlot, answer?.effect, answer?.execCount ?? 0);
            }
        );

    /// <summary>True when it is done, none when it isn't.</summary>
    public void RequestCustomizeDelete(long instance_item_id, int slot, Action<bool?>? on_received) =>
        m_requests.Send(SceneObject, Api.CustomizeDelete, new() { instanceItemId = instance_item_id, slot = slot }, answer =>
            on_received?.Invoke(answer is null ? null : true)
        );

    /// <summary>
    /// The slot comes back as the server now has it, and null means that there was no answer. The
    /// level is passed on as given, with no range check on this side.
    /// </summary>
    public void RequestCustomizeStrengthen(long instance_item_id, int customize_slot, int up_level, Action<CustomizeSlot?>? on_recieved) =>
        m_requests.Send(
            SceneObject,
            Api.CustomizeStrengthen,
            new()
            {
                instanceItemId = instance_item_id,
                slot = customize_slot,
                upLevel = up_level,
            },
            answer => on_recieved?.Invoke(answer?.customizeSlot)
        );

    /// <summary>
    /// The flag tells whether an answer came at all. It is needed because the list alone can't say:
    /// it is null without an answer, and could also be null within one.
    /// </summary>
    public void RequestCustomizeStrengthenBulk(
        long instance_item_id,
        List<int> up_levels,
        Action<bool, List<CustomizeSlot>?>? on_recieved
    ) =>
        m_requests.Send(
            SceneObject,
            Api.CustomizeStrengthenBulk,
            new() { instanceItemId = instance_item_id, upLevelList = up_levels },
            answer => on_recieved?.Invoke(answer is not null, answer?.customizeSlotList)
        );

    /// <summary>
    /// The lesson's form of the execution. The caller can't choose a customize, weight-up items or
    /// a retry, and the callback has no execution count.
    /// </summary>
    public void RequestTutorialCustomizeExecute(long qiv_id, int slot, Action<CustomizeSlot?, ExecuteCustomizeEffectData?>? on_recieved) =>
        m_requests.Send(SceneObject, Api.TutorialCustomizeExecute, new() { instanceItemId = qiv_id, slot = slot }, answer =>
        {
            // A lesson's execution counts for the reminder just as an ordinary one does.
            if (answer is not null)
                MenuReminderManager.CountUpReminderCache(REMINDER_PARTS_CUSTOMIZE);
            on_recieved?.Invoke(answer?.customizeSlot, answer?.effect);
        });

    /// <summary>
    /// No level is sent, unlike in the ordinary strengthening, so the caller has no say in it.
    /// </summary>
    public void RequestTutorialCustomizeStrengthen(long instance_item_id, int customize_slot, Action<CustomizeSlot?>? on_recieved) =>
        m_requests.Send(
            SceneObject,
            Api.TutorialCustomizeStrengthen,
            new() { instanceItemId = instance_item_id, slot = customize_slot },
            answer => on_recieved?.Invoke(answer?.customizeSlot)
        );

    // The workshop

    public void BuffEventListRequest(Action<List<TraditionBuffEvent>?>? on_received) =>
        m_requests.Send(SceneObject, Api.TraditionBuffEventList, new(), answer => on_received?.Invoke(answer?.buffEventList));

    /// <summary>Hands a skill on. Answers with the result, the slot, and the error code.</summary>
    /// <param name="consume_item_list">Bodies and books; anything else stays with the player.</param>
    public void TraditionExecuteRequest(
        long instance_item_id,
        int slot,
        int body_skill_id,
        List<MenuWorkshopSelectItem.SelectItemInfo?>? consume_item_list,
        List<SimpleItem>? success_rate_up_item_list,
        int buff_value,
        int success_rate,
        Action<int, BodySkillSlot?, int>? on_received
    )
    {
        // The request wants the two kinds in different shapes: bodies by instance id, because each
        // is a single part, and books as item records. With a body of instance 42, a book and an
        // empty place chosen, bodies becomes [42] and books holds the one record.
        List<long> bodies = [];
        List<SimpleItem> books = [];
        foreach (MenuWorkshopSelectItem.SelectItemInfo? chosen in consume_item_list ?? [])
        {
            // Empty places in the selection are null and are passed over, and so are entries
            // without an item record, because the kind is read from that record's item id.
            if (chosen?.SimpleItem is not { } item)
                continue;
            int kind = ItemID.GetSubCategory(item.itemId);
            if (kind == SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK)
                books.Add(item);
            else if (kind == SUB_CATEGORY_PARTS_BODY)
                bodies.Add(chosen.InstanceId);
        }
        // Read before Send, because sending can itself change IsBusy, and by the time the callback
        // runs the flag would speak of another moment. The callback then uses the kept value.
        bool is_refused = m_requests.IsBusy || SceneObject == null;
        // The rate is clamped to 0..1000, so 1200 goes out as 1000 and -5 as 0. The callback gets
        // result -1 when there is no answer, and error code -1 when the call was refused on this
        // side; otherwise the code is handed on as it came.
        m_requests.Send(
            SceneObject,
            Api.TraditionExecute,
            new()
            {
                instanceItemId = instance_item_id,
                slot = slot,
                bodySkillId = body_skill_id,
                consumeInstanceItemIdList = bodies,
                consumeTraditionBookList = books,
                successRateUpItemList = success_rate_up_item_list ?? [],
                buffValue = buff_value,
                successRate = Math.Clamp(success_rate, 0, MAX_SUCCESS_RATE),
            },
            (answer, code) => on_received?.Invoke(answer?.result ?? -1, answer?.bodySkillSlot, is_refused ? -1 : code)
        );
    }

    /// <summary>
    /// The first id is the part that is kept and worked on, the second the one that is used up, so
    /// swapping them would consume the wrong part. Ask reports plain success or failure, as the
    /// caller needs nothing else from the answer.
    /// </summary>
    public void RequestTransplant(long target_parts, long consume_instance_id, Action<bool>? on_recieved) =>
        m_requests.Ask(
            SceneObject,
            Api.TransplantExecute,
            new() { instanceItemId = target_parts, consumeInstanceItemId = consume_instance_id },
            on_recieved
        );

    /// <summary>
    /// Sends AwakeningExecute through Awaken and cuts the answer down to the slot. Use
    /// RequestAwakeningExecute where the caller needs the whole answer; that one sends a different
    /// command, AwakeningExec.
    /// </summary>
    public void RequestAwakening(
        long target_parts,
        int slot_index,
        int skill_id,
        List<SimpleItem> consume_item_list,
        List<SimpleInstanceItem> consume_instance_item_list,
        Action<AwakeningSkillSlot?>? on_recieved
    ) =>
        Awaken(Api.AwakeningExecute, target_parts, slot_index, skill_id, consume_item_list, consume_instance_item_list, answer =>
            on_recieved?.Invoke(answer?.awakeningSkillSlot)
        );

    /// <summary>
    /// The lambda around on_received is there because the caller may pass null, while Awaken
    /// expects a real callback.
    /// </summary>
    public void RequestAwakeningExecute(
        long instance_item_id,
        int slot,
        int skill_id,
        List<SimpleItem> consume_item_list,
        List<SimpleInstanceItem> consume_instance_item_list,
        Action<ApiTavrinResponseAwakeningExecute?>? on_received
    ) =>
        Awaken(Api.AwakeningExec, instance_item_id, slot, skill_id, consume_item_list, consume_instance_item_list, answer =>
            on_received?.Invoke(answer)
        );

    /// <summary>
    /// Both awakening commands have the same request and response types, so the request is filled
    /// in one place. A field added here goes out with both of them.
    /// </summary>
    private void Awaken(
        Command<ApiTavrinRequestAwakeningExecute, ApiTavrinResponseAwakeningExecute> command,
        long part,
        int slot,
        int skill_id,
        List<SimpleItem> items,
        List<SimpleInstanceItem> parts,
        Action<ApiTavrinResponseAwakeningExecute?> answered
    ) =>
        m_requests.Send(
            SceneObject,
            command,
            new ApiTavrinRequestAwakeningExecute
            {
                instanceItemId = part,
                slot = slot,
                skillId = skill_id,
                consumeItemList = items,
                consumeInstanceItemList = parts,
            },
            answered
        );

    /// <summary>
    /// The parts to use up are given by bare instance ids here, whereas Awaken takes them as
    /// SimpleInstanceItem records. The whole answer is handed on, or null.
    /// </summary>
    public void RequestAwakeningStrengthen(
        long target_parts,
        int slot,
        List<SimpleItem> consume_item_list,
        List<long> consume_item_instance_item_id_list,
        Action<ApiTavrinResponseAwakeningStrengthen?>? on_recieved
    ) =>
        m_requests.Send(
            SceneObject,
            Api.AwakeningStrengthen,
            new()
            {
                instanceItemId = target_parts,
                slot = slot,
                consumeItemList = consume_item_list,
                consumeInstanceItemIdList = consume_item_instance_item_id_list,
            },
            answer => on_recieved?.Invoke(answer)
        );

    /// <summary>
    /// Asks about one part by its instance id and hands the answer on uncut; null means none came.
    /// </summary>
    public void RequestAwakeningAwakeningList(long instance_id, Action<ApiTavrinResponseAwakeningAwakeningList?>? on_received) =>
        m_requests.Send(SceneObject, Api.AwakeningAwakeningList, new() { instanceItemId = instance_id }, answer =>
            on_received?.Invoke(answer)
        );

    /// <summary>
    /// The listed parts are used up to raise the first one's limit, so its own id doesn't belong in
    /// the list.
    /// </summary>
    public void RequestStyleLvOverLimit(long parts_instance_id, List<long> consume_parts_instance_id_list, Action<bool>? on_recieved) =>
        m_requests.Ask(
            SceneObject,
            Api.StyleOverLimit,
            new() { instanceItemId = parts_instance_id, consumeInstanceItemIdList = consume_parts_instance_id_list },
            on_recieved
        );
}
