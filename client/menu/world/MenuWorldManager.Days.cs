using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Badge;
using static Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

// What comes round with time: events that wait for the player, and a new day.
public sealed partial class MenuWorldManager
{
    /// <summary>Balloons on the footer: an event that runs without the player, and a result nobody has looked at.</summary>
    public void SetupLocalBadge()
    {
        if (MapList is null || MenuTutorialManager.CheckButtonLock(WORLD_TAB_EVENT))
            return;
        long now = TimeUtility.GetNowUnixTime();
        TimeAttackStage? open = GetTimeAttackData(
                MapList.Find(map => GetTimeAttackData(map) is { status: NOT_ENTERED } && GetPhase(map, now) == PhaseType.Open)
            ),
            counted = GetTimeAttackData(MapList.Find(map => IsCanConfirmTimeAttackResult(map, now)));
        Show(Footer.BadgeManager.CreateBalloonInfoTimeAttackEntry(FOOTER_GREAT_PRIZE_WORLD), open?.closedAt);
        Show(Footer.BadgeManager.CreateBalloonInfoTimeAttackResult(FOOTER_GREAT_PRIZE_WORLD), counted?.resultConfirmationClosedAt);

        static void Show(Badge balloon, long? until)
        {
            var badges = Footer.BadgeManager.GetInstance();
            if (until is null)
            {
                badges.RemoveLocalBadgeData(balloon.buttonId, balloon.ruleId);
                badges.RemoveBadgeData(balloon.buttonId, balloon.ruleId); // what was just looked at doesn't wait until home is seen
            }
            else
            {
                balloon.closedTime = (uint)until;
                badges.AddLocalBadgeData(balloon);
            }
        }
    }

    private bool m_has_shown_day;

    /// <summary>Who has seen the new day begin here stays as long as he likes: it greets him when he comes home.</summary>
    public void OnDayShown() => m_has_shown_day |= UserDataHolder.UserInfo.IsDayChanged;

    /// <summary>True when a new day has begun: the player is led home, where it is greeted.</summary>
    public void CheckDayChange(Action<bool>? on_finished)
    {
        if (MenuTutorialManager.CheckBeginner() || m_has_shown_day || Caller is not { } caller)
        {
            on_finished?.Invoke(false);
            return;
        }
        MenuUtility.WaitSynchronizeUserInfo(caller, flag_set_dirty: true, () =>
        {
            if (UserDataHolder.UserInfo is not { Body: not null, IsDayChanged: true })
                on_finished?.Invoke(false);
            else if (!ExceptionBoardHolder.HasException)
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_DAY_CHANGED", () =>
                {
                    UserDataHolder.UserInfo.IsDayChanged = false;
                    PitBoxScene.ChangeScene(flag_force_request_banner_list: true);
                    on_finished?.Invoke(true);
                });
        });
    }
}
