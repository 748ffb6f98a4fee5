using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One visit to the draws: the campaigns, the player's choice, what the last draw gave. The screens of a visit hand it
/// on.</summary>
public sealed partial class MenuGashaManager
{
    /// <summary>From here on a wrapped part gets its glow, and the garage asks before one is used up.</summary>
    public const int HighRarity = 4;

    /// <summary>From here on stars are the special ones.</summary>
    public const int HighIconRarity = 7;
    public const int LOTTERY_TYPE_TUTORIAL = 99;
    private const string FREE_ONCE_A_DAY = "TEXT_ID_GASHA_BALLOON_ONCE_DAY_FREE";

    private readonly SingleRequest m_requests = new();

    /// <summary>The screen in front: calls go through it.</summary>
    public SceneObject? SceneObject { get; set; }

    /// <summary>In the order of display.</summary>
    public List<Lottery>? LotteryList { get; set; }
    public int SelectCampaignId { get; set; }
    public LotteryExecData? SelectLotteryExecData { get; private set; }
    public List<NewItem>? GashaResult { get; set; }
    public List<SimpleItem>? GashaBonus { get; set; }

    /// <summary>How each drawn item is revealed; the film of the draw chooses.</summary>
    public List<int>? GashaShutterIDs { get; set; }
    public List<LotteryLog>? LogList { get; set; }

    public static MenuGashaManager GetInstance() => new();

    public static string GetGashaTypeName() => TextTable.GetText("TEXT_ID_GASHA_PREMIUM");

    public Lottery? GetSelectLottery() => Find(SelectCampaignId);

    private Lottery? Find(int campaign_id) => LotteryList?.Find(lottery => lottery.campaignId == campaign_id);

    public void RequestLotteryList(Action<bool>? on_recieved) =>
        m_requests.Send(SceneObject, Api.LotteryLotteryList, new(), answer => TakeList(answer?.lotteryList, on_recieved));

    public void RequestTutorialLotteryList(Action<bool>? on_recieved) =>
        m_requests.Send(SceneObject, Api.TutorialLotteryList, new(), answer => TakeList(answer?.lotteryList, on_recieved));

    private void TakeList(List<Lottery>? list, Action<bool>? on_recieved)
    {
        if (list is not null)
            LotteryList = [.. list.OrderBy(static lottery => lottery.orderId)];
        on_recieved.SafeInvoke(list is not null);
    }

    /// <summary>One campaign anew; without an answer about it, it has gone.</summary>
    public void RequestLotteryInfo(int campaign_id, Action<bool>? on_recieved) =>
        m_requests
            .Send(SceneObject, Api.LotteryLotteryInfo, new() { campaignId = campaign_id }, answer =>
            {
                if (answer is not null)
                {
                    List<Lottery> list = [.. LotteryList ?? []];
                    if (list.FindIndex(lottery => lottery.campaignId == campaign_id) is >= 0 and int old)
                        list.RemoveAt(old);
                    if (answer.lotteryData is { campaignId: >= 1 } renewed)
                        list.Add(renewed);
                    LotteryList = [.. list.OrderBy(static lottery => lottery.orderId)];
                }
                on_recieved.SafeInvoke(answer is not null);
            })
            ?.IsRefresh = true;

    public void RequestLog(Action<bool>? on_recieved) => m_requests.Send(SceneObject, Api.LotteryLogList, new(), answer =>
        {
            if (answer is not null)
                LogList = answer.logList;
            on_recieved.SafeInvoke(answer is not null);
        });

    /// <summary>After a refusal, which has been told, nothing says that there were no draws.</summary>
    public void ShowLog() =>
        RequestLog(is_known =>
        {
            if (is_known)
                InstantiateLogDialog(LogList);
        });

    /// <summary>Is there a draw that is free once a day?</summary>
    public bool CheckFlagFree()
    {
        long now = TimeUtility.GetNowUnixTime();
        return LotteryList?.Exists(lottery =>
            lottery is { execList: { } options }
            && lottery.endTime >= now
            && options.Exists(static option =>
                option is { popTextId: FREE_ONCE_A_DAY } && (option.execLimitType == 0 || option.execLimit >= 1)
            )
        )
            ?? false;
    }

    /// <summary>The player's lists of what was drawn have changed.</summary>
    public void SetDirtyResult()
    {
        foreach (NewItem? item in GashaResult ?? [])
            if (item is not null)
                MenuUtility.SetDirty(item.itemId);
    }

    /// <summary>The last draws with what they gave.</summary>
    public static SelectDialog? InstantiateLogDialog(List<LotteryLog>? log_list)
    {
        List<GameObject?> plates = log_list is null
            ? [TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_GASHA_NO_LOG", flag_center: true))?.GameObject]
            :
            [
                .. log_list.Select(static log =>
                    MenuGashaLogPlate
                        .Instantiate(
                            new MenuGashaLogPlate.Arg(
                                log.campaignName,
                                log.consumeItem?.itemId ?? 0,
                                log.consumeItem?.quantity ?? 0,
                                log.execTime,
                                log.resultItemList,
                                Parent: null
                            )
                        )
                        ?.GameObject
                ),
            ];
        return MenuUtility.InstantiateSelectPlateList(
            "TEXT_ID_GASHA_LOG_DESCRIPTION",
            plates,
            "TEXT_ID_CLOSE",
            on_main: null,
            text_sub: "",
            on_sub: null,
            message: "",
            ScrollList.SizeType.Large,
            text_no_data: log_list is { Count: 0 } ? "TEXT_ID_GASHA_NO_LOG" : ""
        );
    }
}
