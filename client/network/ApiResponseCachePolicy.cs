/*
 * Decides for each type of answer how long it may be reused and which kept answers its command
 * makes wrong. The static constructor fills one table, and Find reads it for
 * ApiResponseCacheDictionary. There Add keeps only answers whose Seconds are above 0, and shortens
 * that time by End and Changes. DiscardOutdatedCache drops the types in Outdates, or everything
 * when there is no policy or OutdatesAll is set. A type missing from the table therefore costs the
 * whole cache each time it is sent.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Network;

/// <summary>How long an answer may be used again. Answers without a policy belong to commands that may change the server's state.</summary>
/// <param name="Seconds">0 = read only, but always asked anew.</param>
/// <param name="Changes">Times at which the answer becomes wrong, in unix seconds.</param>
/// <param name="End">Where an answer isn't kept unless it says until when it stands.</param>
/// <param name="Prepare">Takes out what counts only once.</param>
internal sealed record ApiResponseCachePolicy(
    int Seconds,
    Func<ApiTavrinResponse, IEnumerable<long>>? Changes = null,
    Func<ApiTavrinResponse, long>? End = null,
    Action<ApiTavrinResponse>? Prepare = null
)
{
    /// <summary>
    /// An upper bound: Add also cuts the time at GetNextHour. If that is 120 seconds away, 300
    /// become 120.
    /// </summary>
    private const int DEFAULT_TIME_OUT_SECOND = 300;
    private const int SHORT_TIME_OUT_SECOND = 30;

    /// <summary>
    /// Looked up by the exact type, so a derived answer type doesn't find the policy of its base.
    /// The field initializer runs before the static constructor, which needs the table to exist.
    /// </summary>
    private static readonly Dictionary<Type, ApiResponseCachePolicy> s_policies = [];

    /// <summary>Other answers that the command makes wrong.</summary>
    public Type[] Outdates { get; private set; } = [];

    /// <summary>It changes as much as a command without a policy, though its own answer may be used again.</summary>
    public bool OutdatesAll { get; private set; }

    /// <summary>
    /// Keep and AskAnew replace the whole entry of a type, so Outdates and OutdatesAll must be set
    /// after them or they are lost. Setting them on a type that has no entry yet throws, and the
    /// policy class then can't be used at all.
    /// </summary>
    static ApiResponseCachePolicy()
    {
        Keep<ApiTavrinResponseDressUpDressUpList>();
        Keep<ApiTavrinResponseCustomizeUserCustomizeSlotList>();
        Keep<ApiTavrinResponseCustomizeCustomizeList>();
        Keep<ApiTavrinResponseRaceResultInfo>();
        Keep<ApiTavrinResponseRaceTestRun>();
        Keep<ApiTavrinResponseRaceCourseInfo>();
        Keep<ApiTavrinResponseMyCourseGet>();
        Keep<ApiTavrinResponseBadgeBadgeList>();
        Keep<ApiTavrinResponseMissionMissionList>();
        Keep<ApiTavrinResponseUserInfo>();
        Keep<ApiTavrinResponseUserAchievement>();
        Keep<ApiTavrinResponseDiagnoseUserDiagnoseHistoryList>();
        Keep<ApiTavrinResponseLotteryLogList>();
        Keep<ApiTavrinResponseMachineMachineList>();
        Keep<ApiTavrinResponseRaceUdemaeRaceInfo>();
        Keep<ApiTavrinResponseAuthOauthStatus>();
        Keep<ApiTavrinResponseRaceResultHistory>();
        Keep<ApiTavrinResponseCourseEditCourseList>();
        Keep<ApiTavrinResponseCourseEditPresetList>();
        Keep<ApiTavrinResponseRaceCourseFavoriteList>();
        Keep<ApiTavrinResponseStaminaLineup>();
        Keep<ApiTavrinResponseMyCourseList>();
        Keep<ApiTavrinResponseTeamHome>(SHORT_TIME_OUT_SECOND);
        // Prepare works on the copy that Add stores. Whoever sent the request still sees the
        // points and the reward; a reused answer shows 0 and false, so they aren't announced
        // twice.
        Keep<ApiTavrinResponseTeamSimpleHome>(SHORT_TIME_OUT_SECOND, prepare: response =>
            (response.getTeamPoint, response.isReceivableTeamPointReward) = (0, false)
        );
        Keep<ApiTavrinResponseStorageCount>(SHORT_TIME_OUT_SECOND);
        Keep<ApiTavrinResponseRaceStartLaneList>(SHORT_TIME_OUT_SECOND);

        // The earliest end that is still ahead limits the time. With now at 1000 and ends at 900
        // and 1120, the 900 is skipped and the answer stands until 1120 instead of 1300.
        Keep<ApiTavrinResponseLotteryLotteryList>(changes: response => response.lotteryList.Select(lottery => (long)lottery.endTime));
        Keep<ApiTavrinResponseShopLineup>(changes: response => [response.autoUpdateTime]);
        // A term that can't be parsed gives 0, which lies before any current time, so TryGet won't
        // reuse that answer. Unlike Changes, an End in the past isn't skipped.
        Keep<ApiTavrinResponseRaceSingleRaceList>(end: response =>
            ParseEndTime.TryParseFromTermString(response.displayTerm, out long end) ? end : 0
        );
        // The list of seasons to confirm is emptied in the kept copy only, so a reused answer
        // doesn't ask for the same confirmation again.
        Keep<ApiTavrinResponseSeasonInfo>(
            end: response => response.lastAt,
            prepare: response => response.requiredConfirmSeasonIdList.Clear()
        );
        // A map that opens makes the list as wrong as one that closes, so both times count, along
        // with the ends of the buffs. Times already past have no effect in Add.
        Keep<ApiTavrinResponseRaceWorldMapList>(changes: response =>
            response
                .worldMapList.SelectMany(map => new[] { map.openedTimestamp, map.closedTimestamp })
                .Concat(response.worldBuffEventList.Select(buff => buff.closedTimestamp))
        );
        Keep<ApiTavrinResponseRaceWorldStageList>(changes: response => response.worldBuffEventList.Select(buff => buff.closedTimestamp));

        // The missions themselves don't say until when they stand.
        Keep<ApiTavrinResponseMissionCampaignList>(changes: response => response.campaignList.Select(campaign => (long)campaign.endTime));
        // Sending for the campaigns drops the kept missions as well. Otherwise missions fetched
        // earlier could outlast a campaign whose end has just forced a new campaign list.
        s_policies[typeof(ApiTavrinResponseMissionCampaignList)].Outdates = [typeof(ApiTavrinResponseMissionMissionList)];

        // Both policies below share this one array, so a change to its elements would reach both.
        Type[] missions =
        [
            typeof(ApiTavrinResponseMissionCampaignList),
            typeof(ApiTavrinResponseMissionMissionList),
            typeof(ApiTavrinResponseBadgeBadgeList),
        ];
        // These two commands do change something, but only what the three lists show. With 0
        // seconds their own answers aren't kept, and naming the lists spares the rest of the
        // cache.
        s_policies[typeof(ApiTavrinResponseMissionCountUpCheckHintsTipsRaceOfficial)] = new(0) { Outdates = missions };
        s_policies[typeof(ApiTavrinResponseMissionCountUpCheckShop)] = new(0) { Outdates = missions };
        // Its own answer is still kept by the Keep above, but only if it is added after
        // DiscardOutdatedCache has run, since that empties everything.
        s_policies[typeof(ApiTavrinResponseRaceResultInfo)].OutdatesAll = true; // a friends' race counts when its result is looked at

        // Nothing is kept for these, yet the entries matter: without one, each such request would
        // empty the cache. A command belongs here only if it leaves the kept answers true;
        // otherwise it needs Outdates or no entry.
        AskAnew<ApiTavrinResponseBannerBannerList>();
        AskAnew<ApiTavrinResponsePresentPresentList>();
        AskAnew<ApiTavrinResponsePresentFilterList>();
        AskAnew<ApiTavrinResponseRaceUnconfirmed>();
        AskAnew<ApiTavrinResponseRaceUserCupRaceList>();
        AskAnew<ApiTavrinResponseRaceDetailInfo>();
        AskAnew<ApiTavrinResponseUserUpdateNoticeToken>();
        AskAnew<ApiTavrinResponseRaceOfficialRaceList>();
        AskAnew<ApiTavrinResponseUserCupEntryList>();
        AskAnew<ApiTavrinResponseUserCupGet>();
        AskAnew<ApiTavrinResponseUserCupGetByUserId>();
        AskAnew<ApiTavrinResponseUserCupGetByRoomId>();
        AskAnew<ApiTavrinResponseUserCupSearch>();
        AskAnew<ApiTavrinResponseUserProfileInfo>();
        AskAnew<ApiTavrinResponseUserProfileRaceHistory>();
        AskAnew<ApiTavrinResponseUserProfileUpdateProfileMachineId>();
        AskAnew<ApiTavrinResponseUserProfileUpdateProfileStatus>();
        AskAnew<ApiTavrinResponseCourseEditIsNgWord>();
        AskAnew<ApiTavrinResponseRaceUserCupResult>();
        AskAnew<ApiTavrinResponseTeamGet>();
        AskAnew<ApiTavrinResponseTeamIsNgWord>();
        AskAnew<ApiTavrinResponseTeamSearch>();
        AskAnew<ApiTavrinResponseTeamSearchConditions>();
        AskAnew<ApiTavrinResponseChatUserCupFetch>();
        AskAnew<ApiTavrinResponseRaceOfficialAutoEntryMachineInfo>();
        AskAnew<ApiTavrinResponseChatTeamFetch>();
        AskAnew<ApiTavrinResponseStorageExist>();
        AskAnew<ApiTavrinResponseStorageItemList>();
        AskAnew<ApiTavrinResponseUgcCheckMachine>();
        AskAnew<ApiTavrinResponseUgcConfirmRegulation>();
        AskAnew<ApiTavrinResponseUgcDetailInfo>();
        AskAnew<ApiTavrinResponseUgcMapGetOfficialStations>();
        AskAnew<ApiTavrinResponseUgcMapGetStationCourse>();
        AskAnew<ApiTavrinResponseUgcPlayInfo>();
        AskAnew<ApiTavrinResponseUgcRaceSlotList>();
        AskAnew<ApiTavrinResponseUgcRegulationList>();
        AskAnew<ApiTavrinResponseUgcStationFavoriteList>();
        AskAnew<ApiTavrinResponseUgcStationListByIds>();
        AskAnew<ApiTavrinResponseUgcStationListByKind>();
        AskAnew<ApiTavrinResponseUgcStationListByProfile>();
        AskAnew<ApiTavrinResponseUgcStationListByTagIds>();
        AskAnew<ApiTavrinResponseUgcStationPolling>();
        AskAnew<ApiTavrinResponseUgcStationProfile>();
        AskAnew<ApiTavrinResponseUgcStationUserTrack>();

        // Once a season each of these also pays.
        s_policies[typeof(ApiTavrinResponseSeasonInfo)].Outdates = [typeof(ApiTavrinResponseUserInfo)];
        s_policies[typeof(ApiTavrinResponseRaceUnconfirmed)].Outdates = [typeof(ApiTavrinResponseUserInfo)];
        s_policies[typeof(ApiTavrinResponseUserAchievement)].Outdates = [typeof(ApiTavrinResponseUserInfo)];
    }

    /// <summary>
    /// Null means that the command may change anything, not that the type is unknown by mistake.
    /// </summary>
    public static ApiResponseCachePolicy? Find(Type response_type) => s_policies.GetValueOrDefault(response_type);

    /// <summary>
    /// Wraps the typed functions so that policies of all types fit one table. The casts hold
    /// because the entry is found by the same type T. A missing function must stay null and not
    /// become a wrapper: Add tests for null to fall back to no end and no changes, and a wrapper
    /// around null would throw there.
    /// </summary>
    private static void Keep<T>(
        int seconds = DEFAULT_TIME_OUT_SECOND,
        Func<T, IEnumerable<long>>? changes = null,
        Func<T, long>? end = null,
        Action<T>? prepare = null
    )
        where T : ApiTavrinResponse =>
        s_policies[typeof(T)] = new(
            seconds,
            changes is null ? null : response => changes((T)response),
            end is null ? null : response => end((T)response),
            prepare is null ? null : response => prepare((T)response)
        );

    /// <summary>
    /// With 0 seconds Add returns before it copies the answer, and the empty Outdates leaves all
    /// kept answers in place.
    /// </summary>
    private static void AskAnew<T>()
        where T : ApiTavrinResponse => s_policies[typeof(T)] = new(0);
}
