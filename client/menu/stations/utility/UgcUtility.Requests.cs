/*
 * Sends a player's station requests and keeps the local data in step where the answer changes it.
 * Ask is the common way out: it queues a command and turns success and failure into one callback,
 * which the requests for races and events use too. A level-up goes on from its answer through a
 * scene and a dialog, and updates the stock on the way. Official stations are read from a shared
 * holder that is synchronized first when needed.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What a player does with stations on the server.
public static partial class UgcUtility
{
    public record struct RequestUgcCreateStationArg(
        int symbolId,
        int symbolIconId,
        string name,
        string description,
        List<int> tagIds,
        int bgmId
    );

    /// <summary>
    /// Names the station by its id and has no symbol, so an update can't move a station to another
    /// symbol.
    /// </summary>
    public record struct RequestUgcUpdateStationArg(
        long stationId,
        int symbolIconId,
        string name,
        string description,
        List<int> tagIds,
        int bgmId
    );

    /// <summary>Calls back exactly once: with the answer, or with none after a failure. Whose screen has closed isn't called.</summary>
    internal static HTTPConnection Ask<TRequest, T>(Command<TRequest, T> command, TRequest? request, Action<T?, HTTPConnection> on_finished)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        // The connection is queued before its listeners are attached, and is returned so that a
        // caller can still change its settings.
        HTTPConnection call = HTTPQueue.Enqueue(command, request);
        // A response of another type becomes null through the cast, so callers that test for null
        // treat it as a failure.
        call.OnSuccess.AddListener(done => on_finished.SafeInvoke(done.Response as T, done));
        call.OnError.AddListener(failed => on_finished.SafeInvoke(null, failed));
        return call;
    }

    /// <summary>
    /// For callers that need only the answer. The number of the lambda's parameters picks the
    /// overload, and this one passes on to the other.
    /// </summary>
    internal static HTTPConnection Ask<TRequest, T>(Command<TRequest, T> command, TRequest? request, Action<T?> on_finished)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new() => Ask(command, request, (answer, _) => on_finished.SafeInvoke(answer));

    public static void RequestUgcCreateStation(RequestUgcCreateStationArg arg, Action<bool, long>? on_finished) =>
        Ask(
            Api.UgcStationCreate,
            new()
            {
                symbolId = arg.symbolId,
                symbolIconId = arg.symbolIconId,
                name = arg.name,
                description = arg.description,
                tagIds = arg.tagIds,
                bgmId = arg.bgmId,
            },
            answer =>
            {
                // Stored before the callback, so that CheckMyStation already knows the new station
                // when the caller goes on. After a failure the old id stays and the caller gets 0.
                if (answer is not null)
                    UserDataHolder.UserInfo.Body.myStationId = answer.stationId;
                on_finished.SafeInvoke(answer is not null, answer?.stationId ?? 0);
            }
        );

    /// <summary>
    /// Sends all the fields together; there is no way here to send only the changed ones, so the
    /// caller fills in the rest with their present values.
    /// </summary>
    public static void RequestUgcUpdateStation(RequestUgcUpdateStationArg arg, Action<bool>? on_finished) =>
        Ask(
            Api.UgcStationUpdate,
            new()
            {
                stationId = arg.stationId,
                symbolIconId = arg.symbolIconId,
                name = arg.name,
                description = arg.description,
                tagIds = arg.tagIds,
                bgmId = arg.bgmId,
            },
            answer => on_finished.SafeInvoke(answer is not null)
        );

    /// <summary>
    /// Speaks only to the server. What the device remembers of the station is cleared separately,
    /// by ForgetStation.
    /// </summary>
    public static void RequestUgcDeleteStation(long station_id, Action<bool>? on_finished) =>
        Ask(Api.UgcStationDelete, new() { stationId = station_id }, answer => on_finished.SafeInvoke(answer is not null));

    /// <summary>
    /// Leaves the stock as it is. InstantiateStaionLvUp is what copies the new level into it.
    /// </summary>
    public static void requestUgcStationLevelUp(long station_id, Action<bool, ApiTavrinResponseUgcStationLevelUp?>? on_finished) =>
        Ask(Api.UgcStationLevelUp, new() { stationId = station_id }, answer => on_finished.SafeInvoke(answer is not null, answer));

    public static void RequestUgcStationFavoriteAdd(long station_id, Action<bool>? on_finished) =>
        Ask(Api.UgcStationFavoriteAdd, new() { stationId = station_id }, answer => on_finished.SafeInvoke(answer is not null));

    public static void RequestUgcStationFavoriteDelete(long station_id, Action<bool>? on_finished) =>
        Ask(Api.UgcStationFavoriteDelete, new() { stationId = station_id }, answer => on_finished.SafeInvoke(answer is not null));

    public static void RequestUgcRecordPlayed(Action<bool, ApiTavrinResponseUgcPlayInfo?>? on_finished) =>
        Ask(Api.UgcPlayInfo, new(), answer => on_finished.SafeInvoke(answer is not null, answer));

    public static void RequestUgcPrefectureLevel(Action<bool, ApiTavrinResponseUgcPrefectureLevelInfo?>? on_finished) =>
        Ask(Api.UgcPrefectureLevelInfo, new(), answer => on_finished.SafeInvoke(answer is not null, answer));

    /// <summary>Raises the current station's level, and shows what that brings. Nothing happens when the level stays.</summary>
    public static void InstantiateStaionLvUp(SceneObject scene_object, Action? on_close) =>
        requestUgcStationLevelUp(GetCurrentStationid(), (_, answer) =>
        {
            // A failed request has no answer and ends here as well, which is why the success flag
            // is ignored. on_close isn't called in these cases.
            if (answer is not { before: { } before, after: { } after } || before.level == after.level)
                return;
            string levels = TextTable.GetText("TEXT_ID_USC_STATION_LV_UP_NOTICE_INC_LV", before.level, after.level);
            // Begins before the scene opens; its counterpart, OpenResult.End, is handed to the
            // dialog in ShowRise.
            OpenResult.Begin("TEXT_ID_UI_TITLE_STATION_UP", levels, answer.rewardList);
            scene_object.OpenScene(
                SceneID.ExpGet,
                new ExpGetDialog.SceneArgs
                {
                    ExpInfo = new AddLevelUpPointInfo(),
                    IsUgcStationLevelUp = true,
                    OpenNext = ShowRise,
                }
            );

            // Runs as OpenNext of the scene opened above. The stock is changed only in here, so it
            // holds the old level until then.
            void ShowRise()
            {
                // There may be no dialog, hence the null checks below. The stock is updated and
                // on_close runs even so.
                SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
                    "TEXT_ID_UI_TITLE_STATION_UP",
                    "TEXT_ID_OK",
                    OpenResult.End,
                    text_sub: "",
                    on_sub: null,
                    SelectDialog.DialogType.Reward
                );
                dialog?.ShowLight();
                AddText(levels);
                // Told only if it changed: from 2 to 3 races adds a line, from 3 to 3 adds none.
                if (before.ugcCreateLimit != after.ugcCreateLimit)
                    AddText("TEXT_ID_USC_STATION_LV_UP_NOTICE_INC_RACE_COUNT", before.ugcCreateLimit, after.ugcCreateLimit);
                if (answer.beforeStationMaxLevel < answer.afterStationMaxLevel)
                    AddText("TEXT_ID_USC_STATION_HEIGHEST_LV_UPDATED");
                if (answer.rewardList.Count > 0)
                {
                    // The rewards are added at once but play only when the dialog has opened.
                    var rewards = RewardLayout.Instantiate(reason: "", MenuUtility.GetItemIconInfoList([.. answer.rewardList]));
                    dialog?.AddPartsObj(rewards);
                    dialog?.OnOpened.AddListener(() => rewards.OrNull()?.Play());
                }
                // Copies the new values, so that screens reading the stock show them without
                // waiting for the server. There is nothing to copy into while no home is loaded.
                if (Stock.Home.Body is { } home)
                {
                    home.level = after.level;
                    home.exp = after.exp;
                    home.maxExp = after.maxExp;
                }
                // Marks the home as out of date in spite of the copy, since only three of its
                // fields were set by hand.
                Stock.Home.SetDirty();
                // The server has already granted the rewards, so the data held for each item is
                // out of date too.
                foreach (SimpleItem reward in answer.rewardList)
                    MenuUtility.SetDirty(reward.itemId);
                // Runs once the dialog is built and the stock updated, not when the player closes
                // the dialog.
                on_close.SafeInvoke();

                // Without a dialog, the null check skips the argument as well, so no text layout
                // is created that would belong to nobody.
                void AddText(string id, params object?[] values) =>
                    dialog?.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(TextTable.GetText(id, values), flag_center: true)));
            }
        });

    // Official stations are maps of the world

    public static void RequestUgcOfficialStationMapIdList(bool flag_force, Action? on_finished)
    {
        UgcOfficialStationData data = UgcStationDataStockHolder.GetOffcialStation();
        // Makes NeedsSynchronize true below, so a forced call asks the server even when the data
        // is fresh.
        if (flag_force)
            data.SetDirty();
        // With fresh data the callback runs before this method returns. The outcome of a
        // synchronization is dropped, so the callback doesn't mean success.
        if (data.NeedsSynchronize())
            data.Synchronize(_ => on_finished.SafeInvoke());
        else
            on_finished.SafeInvoke();
    }

    public static void RequestUgcOfficialStationMapList(List<int>? map_id_list, bool flag_force, Action<bool>? on_finished)
    {
        // No list means failure at once, without a request. GetOfficialStationMapIdList gives such
        // a null when its flag is false. An empty list is still passed on.
        if (map_id_list is null)
            on_finished.SafeInvoke(false);
        else
            UgcStationDataStockHolder
                .GetOffcialStation()
                .SynchronizeRaceWorldMap(map_id_list, done => on_finished.SafeInvoke(!done.IsError));
    }

    /// <summary>
    /// Null, not an empty list, stands for a station that isn't an event station.
    /// </summary>
    public static List<int>? GetOfficialStationMapIdList(bool flag_event_station) =>
        flag_event_station ? GetOfficialStationMapList().ConvertAll(static map => map.raceWorldMapId) : null;

    /// <summary>
    /// Reads what the holder has and takes no callback, so request the data through
    /// RequestUgcOfficialStationMapIdList first.
    /// </summary>
    public static List<RaceWorldMap> GetOfficialStationMapList() => UgcStationDataStockHolder.GetOffcialStation().GetUgcOfficialList();

    public static List<RaceWorldBuffEvent> GetOfficialStationBuffEventList() =>
        UgcStationDataStockHolder.GetOffcialStation().GetWorldBuffEventList();

    public static bool CheckOfficialEventStation(int map_id) => true;

    public static bool CheckOfficialEventStation(RaceWorldMap? map) => true;

    /// <summary>All event maps of the world with their bonuses; nothing without a screen.</summary>
    public static void tempRequestUgcOfficialMapData(Action<List<int>?, List<RaceWorldBuffEvent>?, List<RaceWorldMap>?>? on_finished)
    {
        // The request is sent through the active scene instead of Ask, so without a scene there is
        // nothing to send it with.
        if (SceneStock.GetActiveSceneObject() is not { } scene)
        {
            on_finished.SafeInvoke(null, null, null);
            return;
        }
        HTTPConnection call = scene.HTTPRequest(Api.RaceWorldMapList, new());
        call.OnSuccess.AddListener(done =>
        {
            var answer = done.Response as ApiTavrinResponseRaceWorldMapList;
            // Keeps only event and restricted maps. An answer of another type gives empty lists,
            // so null in the callback means no screen or a failed request.
            List<RaceWorldMap> maps = answer?.worldMapList.FindAll(static map =>
                map.worldType is World.WORLD_TYPE_EVENT or World.WORLD_TYPE_RESTRICTED
            ) ?? [];
            // The ids are taken from maps in order, so both lists match index by index.
            on_finished.SafeInvoke(maps.ConvertAll(static map => map.raceWorldMapId), answer?.worldBuffEventList ?? [], maps);
        });
        call.OnError.AddListener(_ => on_finished.SafeInvoke(null, null, null));
    }
}
