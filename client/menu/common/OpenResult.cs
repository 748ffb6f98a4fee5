using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A result that several windows tell, with its rewards. Who closes the game at one of them reads it at the next start.</summary>
internal static class OpenResult
{
    public static void Begin(string title, string message, params IEnumerable<SimpleItem> rewards) =>
        Remember(
            new ResultNote
            {
                title = title,
                message = message,
                rewards = [.. rewards],
            }
        );

    public static string PlaceIn(string what, int rank) => $"{what}: {TextTable.GetText("TEXT_ID_RANK", rank < 1 ? "--" : rank)}";

    public static void End() => Remember(null);

    /// <summary>The next start asks the server how these races ended; without any, nothing is left to tell.</summary>
    public static void RememberRaces(params List<RaceEntry> races)
    {
        if (LocalData.GetInstance()?.UntoldRaces.Count > 0 || races.Count > 0)
            LocalData.Change(settings => settings.UntoldRaces = races);
    }

    /// <summary>In one window.</summary>
    public static void Tell(ResultNote result, Action on_read)
    {
        if (
            MenuUtility.InstantiateRewardList(
                result.rewards,
                on_read,
                SelectDialog.DialogType.Reward,
                message: result.message,
                title: result.title
            )
            is null
        )
            MenuUtility.InstantiateMessageBoxOk(result.message, on_read, result.title, flag_message_center: true);
    }

    private static void Remember(ResultNote? result)
    {
        if (LocalData.GetInstance()?.OpenResult != result)
            LocalData.Change(settings => settings.OpenResult = result);
    }
}
