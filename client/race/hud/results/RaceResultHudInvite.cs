/*
 * Lets racers be invited to a team from their result plates. Initialize has to come first, because
 * it creates the process that the other methods use and hands it the callback to go on with.
 * Plates are then added in list order, so a clicked index finds its own plate and data. A click
 * asks for confirmation over a copy of the plate, and a successful request hides the invite
 * button.
 */
namespace Tavrin.Client.Race;

/// <summary>A team's leader may invite the racers of a result.</summary>
public sealed class RaceResultHudInvite
{
    private const float END_OF_MOTION = 1000;

    private readonly List<(RaceRacerPlate plate, RaceRacerPlate.SetupParamsForResult param)> m_plates = [];
    private ITeamInvitations m_process = null!;

    public bool canInviteFlg => m_process.countInvitable > 0;

    public bool IsInvitable(string profile_id) => m_process.IsInvitable(profile_id);

    public void Initialize(SceneObject scene, List<RankData> rows, Action end)
    {
        m_process = IResultWindows.Current.NewInvitations();
        m_process.InitializeAndQueryProfileIds(scene, rows.Select(static row => row.ProfileID), end);
    }

    public void AddRacerPlate(RaceRacerPlate plate, RaceRacerPlate.SetupParamsForResult param) => m_plates.Add((plate, param));

    public void OnClickInviteButton(int list_index)
    {
        // One unsigned comparison rejects both ends: -1 turns into 4294967295, which is beyond any
        // count.
        if ((uint)list_index >= (uint)m_plates.Count)
            return;
        (RaceRacerPlate plate, RaceRacerPlate.SetupParamsForResult param) = m_plates[list_index];
        if (plate == null)
            return;
        SelectDialog? dialog = MessageBox.Ask(
            TextTable.GetText("TEXT_ID_TEAM_LEADER_HOME_INVITE_CONFIRM_DESCRIPTION"),
            invites =>
            {
                if (invites)
                    Invite(plate, param.Data.ProfileID);
            },
            TextTable.GetText("TEXT_ID_TEAM_LEADER_HOME_INVITE_CONFIRM_TITLE")
        );
        // If the copy can't be made, the question still stands, just without the plate.
        if (
            dialog is null
            || RaceRacerPlate.Instantiate(
                new RaceRacerPlate.SetupParamsForResult
                {
                    Data = param.Data,
                    Picture = param.Picture,
                    IsCopy = true,
                    Base = param.Base,
                }
            )
                is not { } copy
        )
            return;
        dialog.AddPartsObj(copy);
        // Shortly afterwards the copy's animation is pushed to its end, so the dialog shows it
        // finished; the dialog may be closed by then.
        Waits.WaitCount(3, () =>
        {
            if (copy != null)
                copy.getAnimator().Advance(END_OF_MOTION);
        });
    }

    private void Invite(RaceRacerPlate plate, string profile_id) => m_process.RequestTeamInviteRequest(profile_id, is_invited =>
        {
            if (!is_invited)
                return;
            MessageBox.Tell(TextTable.GetText("TEXT_ID_TEAM_LEADER_HOME_INVITE_DONE"), () =>
            {
                // The plate can be gone by the time the message is closed.
                if (plate != null)
                    plate.SetInviteButtonVisible(false);
            });
        });
}
