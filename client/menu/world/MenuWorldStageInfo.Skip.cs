using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

// A level that was won once can be won again with tickets, without racing; the question comes back until the player has enough, or no tickets.
public sealed partial class MenuWorldStageInfo
{
    private static int Tickets => MenuUtility.GetConsumeItemCount(MenuWorldManager.ItemIdSkipThicket);

    public void OnClickedButtonSkip() => AskForTickets(1);

    private void AskForTickets(int count)
    {
        if (
            m_manager is not { SelectStageData: { } stage, SelectMapData: { } map }
            || !MenuUtility.IsStamina(MenuWorldManager.GetConsumeItemId(map))
        )
            return;
        int level = m_manager.SelectStageLevel;
        if (MenuWorldManager.GetClearStageLevelMax(stage) < level)
        {
            MenuUtility.InstantiateMessageBoxOk(
                TextTable.GetText("TEXT_ID_ATTENTION_STAGE_SKIP_LIMITED", MenuWorldManager.GetLevelText(map, level)),
                title: "TEXT_ID_WORLD_CONFIRM_SKIP_TITLE"
            );
            return;
        }
        if (!m_manager.CheckActiveEvent() || MenuWorldManager.GetPlayCountMax(map) >= 1)
            return;
        if (Tickets < 1)
        {
            MenuUtility.InstantiateMessageBoxOk(
                "TEXT_ID_UI_WORLD_NO_TICKETS",
                title: "TEXT_ID_WORLD_CONFIRM_SKIP_TITLE",
                flag_error_se: true
            );
            return;
        }
        var cost = new SimpleItem
        {
            itemId = MenuUtility.ItemIdStamina,
            rarity = 1,
            quantity = m_manager.GetSelectStageConsumeCost(),
        };
        var arg = new MenuWorldDialog.Arg(
            "TEXT_ID_WORLD_CONFIRM_SKIP_TITLE",
            MenuUtility.GetWorldMapStageNameText(stage.raceWorldStageId),
            "TEXT_ID_OK",
            "TEXT_ID_CANCEL",
            cost,
            buff_list: m_manager.GetActiveBuffList(true)
        )
        {
            TicketCount = count,
        };
        if (MenuWorldDialog.Instantiate(arg) is not { } dialog)
            return;
        dialog.SetActiveSkip(true);
        arg.OnMainButton.AddListener(() =>
            Skip(dialog.UseThicketCount, MenuWorldManager.CalcConsumeCost(cost.itemId, cost.quantity, arg.BuffList))
        );
    }

    private void Skip(int tickets, int cost)
    {
        if (IsDestroyed || m_manager.SelectStageData is not { } stage || !m_manager.CheckActiveEvent())
            return;
        if (Tickets < tickets)
            MenuUtility.InstantiateMessageBoxOk(
                TextTable.GetText("TEXT_ID_ATTENTION_PURCHASE_SHOP", MenuUtility.GetItemName(MenuWorldManager.ItemIdSkipThicket)),
                () => AskAgain(),
                flag_error_se: true
            );
        else if (MenuUtility.GetConsumeItemCount(MenuUtility.ItemIdStamina) < tickets * cost)
            MenuWorldManager.OpenHeaderStaminaDialog(tickets * cost, () => AskAgain(tickets));
        else
        {
            int level = m_manager.SelectStageLevel;
            m_manager.RequestSkipRace(stage.raceUniqueId, level, tickets, (exp, rewards) => OnSkipped(stage, level, exp, rewards));
        }
    }

    private void AskAgain(int tickets = 1)
    {
        if (!IsDestroyed)
            AskForTickets(tickets);
    }

    private void OnSkipped(RaceWorldStage stage, int level, AddLevelUpPointInfo? exp, List<SimpleItem>? rewards)
    {
        if (exp is null || IsDestroyed)
        {
            SeeWhatIsLeft([UserDataHolder.ItemListConsumeItem], UpdateView);
            return;
        }
        MenuUtility.WaitSynchronizeUserInfo(m_scene_object, flag_set_dirty: true, on_finished: null);
        if (!stage.clearLevelList.Contains(level))
            stage.clearLevelList.Add(level);
        MenuUtility.SetDirty(MenuUtility.ItemIdStamina);
        MenuUtility.SetDirty(MenuWorldManager.ItemIdSkipThicket);
        MenuUtility.WaitSynchronizeItem(m_scene_object, Protocol.Definitions.Item.CATEGORY_CONSUME_ITEM, flag_set_dirty: false, () =>
        {
            if (
                MenuUtility.InstantiateRewardList(
                    rewards,
                    () =>
                    {
                        foreach (SimpleItem item in rewards!)
                            MenuUtility.SetDirty(item.itemId);
                        OpenSceneExp(exp);
                    },
                    SelectDialog.DialogType.Reward,
                    title: "TEXT_ID_UI_REWARD_SKIPPED"
                )
                is null
            )
                OpenSceneExp(exp);
            UpdateView();
        });
    }

    public void OpenSceneExp(AddLevelUpPointInfo? exp)
    {
        if (exp is null || IsDestroyed)
            return;
        if (ExpGetDialog.IsNeedless(exp))
            GoOn();
        else
            m_scene_object.OpenScene(SceneID.ExpGet, new ExpGetDialog.SceneArgs { ExpInfo = exp }, (Action)GoOn);

        void GoOn()
        {
            if (!ExceptionBoardHolder.HasException && !IsDestroyed)
                m_manager.CheckDayChange(is_changed =>
                {
                    if (!is_changed && Tickets > 0)
                        AskAgain();
                });
        }
    }
}
