/*
 * Runs the invite mode of a ranking screen, in which rows offer an invitation and the footer's
 * back key ends the mode instead of leaving. Initialize has to finish first: until then, row ids
 * and invitations are ignored. The screen hands over the ids of the rows it shows, and
 * StartInviteMode has InviteProcess look them up before the rows are redrawn. A row's key then
 * leads through ShowInvite to a question, the request and a report to the caller. inviteModeFlg
 * decides both the look of the footer and what the screen draws in its rows.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Lets a team's leader invite racers straight from a ranking. It keeps the screen's footer, which gets one more key for
/// that.</summary>
public sealed class MenuWorldRakingInvite
{
    /// <summary>What the screen itself wants of the footer.</summary>
    public sealed record FooterKeys(
        Footer.TopModeButtonType ButtonType,
        Action OnBack,
        string TextSub,
        Action? OnSub,
        Action<Action<bool>>? OnPrevClickedChangeSceneButton
    );

    private readonly InviteProcess inviteProcess = new();
    private Footer? sceneFooter;
    private FooterKeys? m_keys;
    private ReuseScrollList? reuseScrollList;
    private List<string> userProfileIds = [];
    /// <summary>
    /// Starts as true, so the key to invite is offered until an empty list comes.
    /// </summary>
    private bool m_has_rows = true;

    /// <summary>Rows have a key to invite in place of the one for details.</summary>
    public bool inviteModeFlg { get; private set; }
    public bool isInitialized => inviteProcess.isInitialized;
    public bool canNotInvite => inviteProcess.canNotInviteFlg;

    public bool IsInvitable(string profile_id) => inviteProcess.IsInvitable(profile_id);

    public void Initialize(SceneObject scene_object, Footer footer, FooterKeys keys, ReuseScrollList list, Action? end)
    {
        // A repeated call changes nothing and does not call end; ChangeFooterButton is the way to
        // bring new keys later.
        if (isInitialized)
            return;
        reuseScrollList = list;
        // The footer waits for the callback, because canNotInvite, which decides on the key to
        // invite, is read from the process.
        inviteProcess.Initialize(scene_object, () =>
        {
            ChangeFooterButton(footer, keys);
            end?.Invoke();
        });
    }

    public void ChangeFooterButton(Footer footer, FooterKeys keys)
    {
        sceneFooter = footer;
        m_keys = keys;
        // Reset before the footer is built, so that a screen bringing new keys starts with its own
        // back key.
        inviteModeFlg = false;
        changeModeFooter();
    }

    public void Clear()
    {
        if (isInitialized)
            inviteProcess.Clear();
    }

    private void changeModeFooter()
    {
        if (sceneFooter == null || m_keys is not { } keys)
            return;
        var look = new Footer.ChangeSelectInfo(keys.ButtonType)
        {
            on_back = inviteModeFlg ? EndInviteMode : keys.OnBack,
            prev_clicked_change_scene_button = keys.OnPrevClickedChangeSceneButton,
        };
        // The look is built from nothing on each change, so leaving these out in invite mode takes
        // both side keys away.
        if (!inviteModeFlg)
        {
            look.text_sub = keys.TextSub;
            look.on_sub = keys.OnSub;
            if (!canNotInvite && m_has_rows)
            {
                look.text_sub_2 = "TEXT_ID_TEAMREPAIR_SOLICITATION";
                look.on_sub_2 = StartInviteMode;
            }
        }
        sceneFooter!.ChangeSelect(look);
    }

    /// <summary>The rows that the screen holds now.</summary>
    public void SetUserProfileIdListFromAttackRankList(List<string> profile_ids)
    {
        if (!isInitialized)
            return;
        userProfileIds = profile_ids;
        // In invite mode new ids are looked up before the rows are redrawn. Otherwise the footer
        // is rebuilt just when the list turns empty or filled: with m_has_rows true and 0 ids,
        // true != (0 > 0) holds and the key goes, while a second empty list changes nothing.
        if (inviteModeFlg)
            inviteProcess.QueryProfileIds(userProfileIds, RefreshRows);
        else if (m_has_rows != profile_ids.Count > 0)
        {
            m_has_rows = !m_has_rows; // nobody to invite in an empty list
            changeModeFooter();
        }
    }

    public void SetUserProfileIdListFromPvpRankList(List<PvpRank>? ranks) =>
        SetUserProfileIdListFromAttackRankList(ranks?.ConvertAll(static rank => rank.profileId) ?? []);

    public void StartInviteMode()
    {
        if (inviteModeFlg)
            return;
        // Set first, because the footer and the redrawn rows both read it.
        inviteModeFlg = true;
        changeModeFooter();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        inviteProcess.QueryProfileIds(userProfileIds, RefreshRows);
    }

    public void EndInviteMode()
    {
        if (!inviteModeFlg)
            return;
        inviteModeFlg = false;
        changeModeFooter();
        // Rows already on the screen keep their key to invite until they are redrawn.
        RefreshRows();
    }

    private void RefreshRows() => reuseScrollList.OrNull()?.Refresh();

    public void ShowInviteFromMenuTeamBattelRankingPlate(string profile_id, MenuTeamBattleRankingPlate.Arg arg, Action<bool>? end) =>
        ShowInvite(profile_id, end, () =>
        {
            // Made inside the delegate, so that no plate exists unless the question really opens.
            var plate = MenuTeamBattleRankingPlate.Instantiate(arg);
            plate?.ShowOnlyWho();
            return plate;
        });

    public void ShowInviteFromMenuPvpBattleRankingPlate(PvpRank rank, Action<bool>? end) =>
        ShowInvite(rank.profileId, end, () => MenuPvpBattleRankingPlate.Instantiate(rank));

    /// <param name="make_plate">The racer's row, to stand below the question.</param>
    private void ShowInvite(string profile_id, Action<bool>? end, Func<Component?> make_plate)
    {
        if (!isInitialized)
            return;
        if (!inviteModeFlg)
        {
            end?.Invoke(false);
            return;
        }
        if (!IsInvitable(profile_id))
        {
            // The answer can change what IsInvitable says, so it is checked again: if it is true
            // now, the second pass goes on to the question. If not, the caller hears false, after
            // the reason where there is one.
            inviteProcess.AskWhyNot(profile_id, reason =>
            {
                if (IsInvitable(profile_id))
                    ShowInvite(profile_id, end, make_plate);
                else if (reason.Length > 0)
                    MenuUtility.InstantiateMessageBoxOk(reason, () => Report(false));
                else
                    Report(false);
            });
            return;
        }
        MenuUtility
            .InstantiateMessageBoxYesNo(
                "TEXT_ID_TEAM_LEADER_HOME_INVITE_CONFIRM_DESCRIPTION",
                is_wanted =>
                {
                    if (!is_wanted)
                        Report(false);
                    else
                        inviteProcess.RequestTeamInviteRequest(profile_id, is_sent =>
                        {
                            // Success is reported from the callback of the message, a failure at
                            // once and with no message from here.
                            if (is_sent)
                                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TEAM_LEADER_HOME_INVITE_DONE", () => Report(true));
                            else
                                Report(false);
                        });
                },
                "TEXT_ID_TEAM_LEADER_HOME_INVITE_CONFIRM_TITLE"
            )
            ?.AddPartsObj(make_plate());

        void Report(bool is_invited)
        {
            RefreshRows();
            end?.Invoke(is_invited);
        }
    }
}
