/*
 * Keeps the footer's badges in one shared manager and turns them into marks or balloons.
 * RequestBadgeList asks through MenuUtility, and Merge puts the answer into BadgeList, either
 * replacing the list or exchanging the asked rules in place. The game's own badges wait in the
 * static BadgeListLocal until a full request copies them over. Readers look badges up by button,
 * rule and time, then hand them to CheckBadgeFlagActive or CreateBalloonInfo, which also consult
 * the tutorial's button locks.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Badge;

namespace Tavrin.Client.Menu;

public sealed partial class Footer
{
    /// <summary>What waits behind which button: counts and speech balloons, from the server and of the game's own.</summary>
    public sealed class BadgeManager
    {
        public const string TextOptionOver99 = "99+";
        private static BadgeManager? s_badge_manager;

        /// <summary>
        /// Starts at the current total, so a new manager isn't behind until the total changes
        /// again.
        /// </summary>
        private int m_missions_counted = MissionAchievementMonitor.Achieved;

        /// <summary>
        /// A full Merge assigns a new list and the footer redraws when the reference differs.
        /// Changes made inside the list go unnoticed that way, so whoever makes them must redraw.
        /// </summary>
        public List<Badge> BadgeList { get; set; } = [];

        /// <summary>Missions were achieved since their count was asked for.</summary>
        public bool IsBehindMissions => m_missions_counted != MissionAchievementMonitor.Achieved;

        /// <summary>The game's own; they come among the others with the next full request.</summary>
        public static List<Badge>? BadgeListLocal { get; set; }

        public static BadgeManager GetInstance() => s_badge_manager ??= new();

        /// <summary>
        /// Both go together, so no local badge outlives the manager. An answer still on its way
        /// merges into the dropped manager's list, not into that of the next one.
        /// </summary>
        public static void Reset() => (s_badge_manager, BadgeListLocal) = (null, null);

        /// <param name="now_unixtime">0 = at any time.</param>
        private static bool IsOpen(Badge badge, long now_unixtime) =>
            now_unixtime == 0
            || (badge.openedTime == 0 || now_unixtime >= badge.openedTime) && (badge.closedTime == 0 || badge.closedTime >= now_unixtime);

        /// <summary>
        /// Button and rule together identify a badge; time, type and option play no part.
        /// </summary>
        private static bool Is(Badge badge, int button_id, int rule_id) => badge.buttonId == button_id && badge.ruleId == rule_id;

        public bool IsExist(int button_id, int rule_id, long now_unixtime) => GetBadgeData(button_id, rule_id, now_unixtime) is not null;

        /// <summary>
        /// The last match wins. After a full Merge the local badges stand behind the received ones,
        /// so a local one takes precedence over its double.
        /// </summary>
        public Badge? GetBadgeData(int button_id, int rule_id, long now_unixtime) =>
            BadgeList.FindLast(badge => Is(badge, button_id, rule_id) && IsOpen(badge, now_unixtime));

        public List<Badge> GetBadgeData(int button_id, long now_unixtime) =>
            BadgeList.FindAll(badge => badge.buttonId == button_id && IsOpen(badge, now_unixtime));

        /// <summary>
        /// Closing counts from one second later because closedTime itself is still open. With
        /// opened 100 and closed 200, the result is 100 at time 50, 201 at time 150 and
        /// long.MaxValue from 201 on. An unset closing time yields 1, which the filter drops for
        /// any real clock time.
        /// </summary>
        public long GetNextChange(long now_unixtime) =>
            BadgeList
                .SelectMany(static badge => new[] { badge.openedTime, badge.closedTime + 1L })
                .Where(at => at > now_unixtime)
                .DefaultIfEmpty(long.MaxValue)
                .Min();

        /// <summary>
        /// Touches only the merged list; a badge that is also in BadgeListLocal returns with the
        /// next full request.
        /// </summary>
        public void RemoveBadgeData(int button_id, int rule_id) => RemoveBadgeData(BadgeList, button_id, rule_id);

        public static void RemoveBadgeData(List<Badge>? badge_list, int button_id, int rule_id) =>
            badge_list?.RemoveAll(badge => Is(badge, button_id, rule_id)); // the server and the game may tell of the same

        public void AddLocalBadgeData(Badge badge_data)
        {
            // Removing first keeps at most one local badge for each button and rule, so adding
            // twice replaces.
            RemoveLocalBadgeData(badge_data.buttonId, badge_data.ruleId);
            (BadgeListLocal ??= []).Add(badge_data);
        }

        /// <summary>
        /// A copy already merged into BadgeList stays there until it is removed too or a full
        /// request replaces the list.
        /// </summary>
        public void RemoveLocalBadgeData(int button_id, int rule_id) => RemoveBadgeData(BadgeListLocal, button_id, rule_id);

        /// <param name="rule_id_list">None = everything.</param>
        public void RequestBadgeList(SceneObject? scene_object, List<int>? rule_id_list, Action<bool>? on_finished, bool is_awaited = true)
        {
            // A null list compares as null != false, which is true, so a full request counts as
            // asking for missions as well. The total is taken before the request leaves: a mission
            // achieved while the answer is on its way makes IsBehindMissions true again. It is
            // also taken without a scene, which keeps the footer's OnUpdate from asking again each
            // frame.
            if (rule_id_list?.Contains(RULE_MISSION_COMPLETE_COUNT) != false)
                m_missions_counted = MissionAchievementMonitor.Achieved;
            if (scene_object == null)
            {
                on_finished?.Invoke(false);
                return;
            }
            MenuUtility.RequestBadgeList(
                scene_object,
                rule_id_list,
                received =>
                {
                    // Merging comes before the callback, so the callback already reads the new
                    // badges.
                    Merge(rule_id_list, received);
                    on_finished?.Invoke(received is not null);
                },
                is_awaited: is_awaited
            );
        }

        public void Merge(List<int>? rule_id_list, List<Badge>? received)
        {
            if (received is null && BadgeList.Count > 0)
                return; // without an answer all marks stay
            if (rule_id_list is null)
            {
                // The received badges come first and the local ones last, the order that
                // GetBadgeData relies on. With no answer and an empty list, the local badges alone
                // are taken over.
                BadgeList = [.. received ?? [], .. BadgeListLocal ?? []];
                return;
            }
            // Asked rules that are missing from the answer disappear, since their old badges go
            // first. That includes local badges of these rules, which come back only with a full
            // request.
            BadgeList.RemoveAll(badge => rule_id_list.Contains(badge.ruleId));
            BadgeList.AddRange(received ?? []);
        }

        /// <summary>Whether a badge is shown as a mark, and with which count.</summary>
        public static bool CheckBadgeFlagActive(Badge? badge_data, out string text_badge)
        {
            text_badge = "";
            // A locked button shows no mark, whatever its badge says.
            if (badge_data is not { badgeType: TYPE_BADGE } badge || MenuTutorialManager.CheckButtonLock(badge.buttonId))
                return false;
            // The meaning of the first option depends on the rule: a time, a post or an id in the
            // cases below, otherwise a count. An empty option reads as 0.
            long value = badge.option.FirstOrDefault();
            switch (badge.ruleId)
            {
                case RULE_TEAM_CHAT_LAST_BBS:
                    return MenuChatManager.GetLocalDataLastTeamChatPostUnixtime() < value;
                case UGC_MY_STATION_BBS_LAST_ID:
                    return HasNewPost(UserDataHolder.UserInfo.Body?.myStationId, value);
                case UGC_REGULAR_STATION_BBS_LAST_ID:
                    return HasNewPost(UserDataHolder.UserInfo.Body?.regularStationId, value);
                case UGC_STAMP_RALLY_OPENED:
                    return !CacheDataHolder.StampRally.IsStamped((int)value, TimeUtility.GetNowUnixTime());
            }
            // Without an option the text stays empty, which means a mark without a number. 99
            // gives "99", 100 gives "99+".
            if (badge.option.Count > 0)
                text_badge = value > 99 ? TextOptionOver99 : value.ToString();
            return true;
        }

        /// <summary>
        /// The comparison is strict, so a post that was already seen isn't new. A player without a
        /// station is looked up under 0.
        /// </summary>
        private static bool HasNewPost(long? station, long latest) =>
            MenuChatManager.GetLocalDataLastUgcStationChatPostId(station ?? 0) < latest;

        public static Balloon.BalloonInfo? CreateBalloonInfo(Badge badge)
        {
            if (badge.badgeType != TYPE_BALLOON)
                return null;
            bool is_large =
                badge.ruleId
                is RULE_NATIONAL_CAP_NOT_ENTRY
                    or RULE_TIME_ATTACK_RANKING_FIRST_REGISTRATION
                    or LOTTERY_OPENED_CATEGORY_EVENT_STRENGTH_HIGHEST
                    or RULE_SIMPLE_EVENT;
            // The tutorial lock holds back the large balloons and the cup result, which keeps its
            // normal size. Balloons of other rules appear even on a locked button.
            if ((is_large || badge.ruleId == RULE_NATIONAL_CAP_RESULT) && MenuTutorialManager.CheckButtonLock(badge.buttonId))
                return null;
            return new Balloon.BalloonInfo(
                is_large ? Balloon.BalloonType.Large : Balloon.BalloonType.Normal,
                badge.textId,
                badge.backImage
            );
        }

        // Balloons that the game puts up itself.
        public static Badge CreateBalloonInfoMittion(int button_id) =>
            OwnBalloon(button_id, "CM_FooterBalloon13", 15, text_id: "", RULE_SIMPLE_EVENT);

        public static Badge CreateBalloonInfoTimeAttackEntry(int button_id) =>
            OwnBalloon(button_id, "CM_FooterBalloon4", 8, text_id: "", RULE_TIME_ATTACK_RANKING_FIRST_REGISTRATION);

        public static Badge CreateBalloonInfoTimeAttackResult(int button_id) =>
            OwnBalloon(
                button_id,
                "CM_FooterBalloon0",
                4,
                "TEXT_ID_WORLD_TIME_ATTACK_BALLOON_RESULT",
                RULE_TIME_ATTACK_RANKING_RESULT_UNCONFIRMED
            );

        private static Badge OwnBalloon(int button_id, string picture, int priority, string text_id, int rule_id) =>
            new()
            {
                buttonId = button_id,
                badgeType = TYPE_BALLOON,
                backImage = picture,
                priority = priority,
                textId = text_id,
                ruleId = rule_id,
            };
    }
}
