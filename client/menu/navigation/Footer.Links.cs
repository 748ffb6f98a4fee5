namespace Tavrin.Client.Menu;

// Links: short texts that name a place in the game, from banners, missions, web pages and the footer itself.
public sealed partial class Footer
{
    public const string SceneNamePrefixToOpenWithBrowser = "browser:";

    /// <summary>Longer names first: each may begin with another.</summary>
    private static readonly string[] s_names_with_parameters =
    [
        "world_event",
        "world_limited",
        "world_map",
        "world",
        "mission",
        "lottery",
        "exchange_shop",
        "ugc_map",
        "custom",
    ];

    /// <summary>world_event_3_5_lv2 is "world_event" with 3, 5 and level 2.</summary>
    internal static (string name, List<int> parameters) ParseLink(string link)
    {
        string[] pieces = link.Split('_');
        if (
            pieces.Length < 2
            || Array.Find(s_names_with_parameters, known => link.StartsWith(known, StringComparison.Ordinal)) is not { } name
        )
            return (link, []);
        List<int> parameters = [];
        foreach (string piece in pieces.Skip(1))
        {
            if (int.TryParse(piece, out int number))
                parameters.Add(number);
            else if (
                parameters.Count == 2
                && name is "world" or "world_event" or "world_limited"
                && piece.IndexOf("lv", StringComparison.Ordinal) is >= 0 and var at
                && int.TryParse(piece[(at + 2)..], out int level)
            )
                parameters.Add(level);
        }
        return (name, parameters);
    }

    /// <summary>Follows a link; false when it leads nowhere, where the player already is, or to a list that opens without a
    /// sound.</summary>
    /// <param name="on_finished">The screen it opened has been left.</param>
    /// <param name="prev_manager">With the scene before it, for the tune-up screen's way back.</param>
    public static bool ChangeScene(string? link, Action? on_finished = null, int prev_scene_id = -1, object? prev_manager = null)
    {
        if (string.IsNullOrEmpty(link))
            return false;
        if (link.StartsWith(SceneNamePrefixToOpenWithBrowser, StringComparison.Ordinal))
        {
            BrowserPage.Open(URLKeywordReplacer.Replace(link[SceneNamePrefixToOpenWithBrowser.Length..]));
            return true;
        }
        if (link.StartsWith("http", StringComparison.Ordinal))
        {
            SceneRequest? page = SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.WebView, URLList.Destination.URLSpecified, link);
            if (on_finished is not null)
                page?.AddFinishedEvent(_ => on_finished());
            return page is not null;
        }
        (string name, List<int> parameters) = ParseLink(link);
        int[] three = [.. parameters.Concat([0, 0, 0]).Take(3)];
        return ChangeScene(GetSceneNameType(name), on_finished, prev_scene_id, prev_manager, three[0], three[1], three[2]);
    }

    public static bool ChangeScene(
        SceneNameType type,
        Action? on_finished = null,
        int prev_scene_id = -1,
        object? prev_manager = null,
        int param1 = 0,
        int param2 = 0,
        int param3 = 0
    )
    {
        if (SceneStock.GetActiveSceneObject() is not { } scene)
            return false;
        if (scene.FindFacade<ILinkFollower>()?.FollowLink(type, param1, param2, param3) ?? false)
            return true;
        if (scene.SceneID == TargetOf(type))
            return false; // the player is there already
        var link = new Link(scene, param1, param2, param3, prev_scene_id, prev_manager);
        if (s_roads.GetValueOrDefault(type)?.Invoke(link) is not { } request)
            return false;
        if (type == SceneNameType.ExchangeShop && param1 > 0)
            return false;
        if (on_finished is not null)
            request.AddFinishedEvent(_ => on_finished());
        if (type == SceneNameType.Mission)
            return false;
        SoundUtility.PlayMenuSE(ButtonEx.IsGoingBack ? OutGame_SE.Menu_General_Tap_Cancel : OutGame_SE.Menu_General_Final_Decide);
        return true;
    }
}

/// <summary>Addresses may ask for who the player is.</summary>
public static class URLKeywordReplacer
{
    public static string Replace(string src_url) =>
        src_url
            .Replace("$ContactId$", HTTPQueue.GetAccountRecord()?.ContactID.ToString() ?? "")
            .Replace("$RacerTag$", UserDataHolder.UserInfo.Body?.profileId ?? "")
            .Replace("$RacerName$", UserDataHolder.UserInfo.Body?.name ?? "");
}
