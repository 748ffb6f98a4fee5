/*
 * Saves what was changed on the card and then leaves it. RequestClose starts SaveAndClose, which
 * waits for modal work, refreshes the current station and sends the changes one after another.
 * Changes finds them by comparing the card's fields with m_profile, so untouched settings cause no
 * request.
 */
using System.Collections;

namespace Tavrin.Client.Menu;

// What was changed on the card is sent in one go when it closes. It closes even if that fails.
public sealed partial class MenuProfileCard
{
    /// <param name="on_close">Comes in place of closing the card.</param>
    private void RequestClose(Action? on_close)
    {
        if (m_flag_close_request)
            return;
        // Later requests are dropped, so the first caller's on_close is the one that runs.
        m_flag_close_request = true;
        StartRoutine(SaveAndClose(on_close));
    }

    private IEnumerator SaveAndClose(Action? on_close)
    {
        while (IsModal)
            yield return null;
        // Collected before the first is sent, so that an answer can't alter which ones go out.
        Action<Action<bool>>[] changes = [.. Changes()];
        Lock(true);
        yield return RefreshStation();
        foreach (Action<Action<bool>> send in changes)
        {
            bool is_answered = false;
            // Any answer ends the wait, whether it reports success or not.
            send(_ => is_answered = true);
            while (!is_answered)
                yield return null;
        }
        Lock(false);
        if (on_close is not null)
            on_close();
        else
            m_scene_object.CloseBehindPicture();
    }

    private IEnumerable<Action<Action<bool>>> Changes()
    {
        if (IsOwn)
        {
            // A profile without a machine compares as different, so a first choice is sent too.
            if (CurrentMachine is { } machine && machine.machineId != m_profile.ProfileMachine?.machineId)
                yield return done => m_manager.RequestUserProfileUpdateMachineId((int)machine.machineId, done);
            if (m_shares_record != m_profile.SharesRecord)
                yield return done => m_manager.RequestUserProfileUpdateProfileStatus(m_shares_record, done);
        }
        else if (m_is_followed != m_profile.IsFollowed)
        {
            if (m_is_followed)
                yield return done => m_manager.RequestFriendFollow(m_profile_id, done);
            else
                yield return done => m_manager.RequestFriendRemove(m_profile_id, done);
        }
    }

    /// <summary>The station that the player is at shows names and icons too.</summary>
    private IEnumerator RefreshStation()
    {
        UgcStationDataStock stock = UgcStationDataStockHolder.GetInstance();
        if (stock.CurrentStationId < 1)
            yield break;
        var needs = new Needs(null);
        // Another racer's card needs only the home data. The player's own also reloads the tracks,
        // and the station's profile if the station is the player's.
        needs.Table(
            !IsOwn ? [stock.Home]
            : stock.CurrentIsMyStation ? [stock.Home, stock.Profile, stock.UserTrack]
            : [stock.Home, stock.UserTrack]
        );
        yield return needs.Wait();
    }
}
