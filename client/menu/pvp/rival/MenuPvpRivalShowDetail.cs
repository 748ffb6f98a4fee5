/*
 * Offers a short list about a rival: the profile, and also the machine once a ticket was used on
 * that rival. ShowDetail opens the list, and the tapped entry leads to the profile card or to the
 * detail held by the rival manager. With a null rival nothing opens and end isn't called.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Who a rival is, and once that is known, what the machine can do.</summary>
public sealed class MenuPvpRivalShowDetail(MenuPvpManager pvp_manager, MachineImageCreator? image_creator)
{
    public void ShowDetail(PvpRivalInfo? rival, Action? end)
    {
        if (rival is null)
            return;
        List<string> entries = ["TEXT_ID_OPTION_TOP_PROFILE"];
        if (pvp_manager.pvpRivalManager.IsUsedRivalDetailTicket(rival.profileId))
            entries.Add("TEXT_ID_MACHINE_COMPARISON");
        MenuUtility.InstantiateSelectTextList(
            "TEXT_ID_DETAIL",
            entries,
            index =>
            {
                // Entries are told apart by position: 0 is the profile and any other index the
                // machine, so a third entry would need a case of its own.
                if (index == 0)
                    ShowProfile(rival, end);
                else
                    ShowRivalMachineDetail(rival, end);
            },
            text_main: "",
            on_main: null,
            "TEXT_ID_CANCEL"
        );
    }

    /// <summary>The card shows a machine itself, so the photographer rests meanwhile.</summary>
    private void ShowProfile(PvpRivalInfo rival, Action? end)
    {
        if (!image_creator.IsAlive())
            Open();
        else
            image_creator.PauseBuild(Open);

        void Open() =>
            MenuProfileCard
                .OpenSceneAnotherProfile(manager: null, rival.profileId, invisible_user_cup_entry_button: true)
                ?.AddFinishedEvent(_ =>
                {
                    // The creator can be destroyed while the card is open, so it is checked again
                    // before it is resumed.
                    image_creator.OrNull()?.ResumeBuild();
                    end?.Invoke();
                });
    }

    public void ShowRivalMachineDetail(PvpRivalInfo rival, Action? end)
    {
        // Without a held detail there is nothing to open, and end is called at once so that the
        // caller can go on.
        if (pvp_manager.pvpRivalManager.GetRivalDetail(rival.profileId) is { } detail)
            MenuUtility.InstantiateRaceMachineDetailPvpRival(detail, end);
        else
            end?.Invoke();
    }
}
