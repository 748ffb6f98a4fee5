/*
 * Loads the game's content without drawing, gathers what is wrong with it and prints one line for
 * each finding. Run prepares the app, lets SceneCheck go through the scenes, and adds the findings
 * of this class's own checks and of PictureCheck, all as pairs of a place and a message. Notes are
 * printed but don't count; a single problem makes the exit code 1. The order matters: component
 * classes and content must be in place before scenes are read, and the bundles before pictures are
 * listed.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Protocol.Master;
using Tavrin.Server;
using Tavrin.Server.Missions;

namespace Tavrin.Game.Checking;

/// <summary>What only shows when scenes meet the game's classes, and when they are laid out. The builder checks the rest.</summary>
public static class ContentCheck
{
    private const string StatePrefix = "CM_";

    public static int Run()
    {
        // The size matters although nothing is drawn: PictureCheck lays the views out in this
        // window and compares them with its edges.
        using var app = new App(
            new AppOptions
            {
                IsHeadless = true,
                HasNoDrawing = true,
                IsMuted = true,
                Width = 1080,
                Height = 1920,
            }
        );
        App.AddComponentAssembly(typeof(Client.ClientStart).Assembly);
        ContentFolder.Mount(app);
        SceneTable table;
        // The later checks need the table, so a broken one is reported as the only problem and
        // ends the run.
        try
        {
            table = SceneTable.Load();
        }
        catch (InvalidDataException problem)
        {
            Console.WriteLine($"{problem.Message}\nproblems: 1");
            return 1;
        }
        SceneCheck.IsOn = true;
        (IReadOnlyCollection<(string, string)> problems, IReadOnlyCollection<(string, string)> notes) = SceneCheck.Run();
        ContentFolder.MountBundles(app, "Menu/Common");
        string[] pictures = SceneCheck.Paths(static e => e.Kind != "nodes");
        // A name in the code may mean a state or a picture, so it is noted only if it is neither.
        // The extension is dropped first: "CM_Plate.png" is looked for as "/CM_Plate". The path
        // need only contain that, so a picture with a longer name, such as "/CM_PlateLarge",
        // satisfies it too. The query runs when the notes are printed.
        IEnumerable<(string, string)> states = SceneCheck
            .SpokenByCode()
            .Where(name =>
                name.StartsWith(StatePrefix, StringComparison.Ordinal)
                && !SceneCheck.States.Contains(name)
                && !pictures.Any(path => path.Contains("/" + Path.ChangeExtension(name, null), StringComparison.Ordinal))
            )
            .Order(StringComparer.Ordinal)
            .Select(name => (name, "no scene or widget has a state of this name, which stands in the code"));
        foreach ((string place, string message) in notes.Concat(states))
            Console.WriteLine($"{place}: note: {message}");
        (string, string)[] all =
        [
            .. problems,
            .. UnfinishedScenes(app, table),
            .. MissionFaults(),
            .. LostLinks(),
            .. new PictureCheck(app).Run(),
        ];
        // The array has already run the checks to their end, so these lines aren't mixed with work
        // still going on.
        foreach ((string place, string message) in all)
            Console.WriteLine($"{place}: {message}");
        Console.WriteLine($"problems: {all.Length}");
        return all.Length > 0 ? 1 : 0;
    }

    /// <summary>A new scene needs its number, its row in the table and its layout. What has no tag may be a number only.</summary>
    private static IEnumerable<(string, string)> UnfinishedScenes(App app, SceneTable table)
    {
        foreach (SceneID id in Enum.GetValues<SceneID>())
        {
            // A scene without a row names no tables here and is reported once, below.
            foreach (string name in table[id]?.UserDataNames ?? [])
                if (UserDataHolder.FindTable(name) is null)
                    yield return (SceneTable.SOURCE, $"{id} waits for the player's table {name}, which doesn't exist");
            // The row is needed in any case. Tags decide only whether a layout is needed too: a
            // scene with a row but no tags passes without one.
            if (table[id] is null)
                yield return (SceneTable.SOURCE, $"there is no row for {id}");
            else if (table[id]!.SceneCategoryTags is { Length: > 0 } && !app.Assets.Exists("Scenes/" + id))
                yield return (SceneTable.SOURCE, $"{id} has no layout in content/screens/scenes");
        }
    }

    /// <summary>A mission needs a number of its own, a campaign, and a key to where it is done.</summary>
    private static IEnumerable<(string, string)> MissionFaults()
    {
        const string SOURCE = "content/economy/economy.json";
        MissionRules rules = new(new Economy());
        // Add returns false for a number that is already there, so the first mission with it
        // passes and each later one is reported.
        HashSet<int> numbers = [];
        foreach (MissionRule mission in rules.Missions)
        {
            if (!numbers.Add(mission.Id))
                yield return (SOURCE, $"there are two missions {mission.Id}");
            if (!rules.Campaigns.Exists(campaign => campaign.Id == mission.CampaignId))
                yield return (SOURCE, $"mission {mission.Id} belongs to campaign {mission.CampaignId}, which doesn't exist");
            // An empty scene is allowed and means that the mission leads nowhere. Anything else
            // must be a road that the footer knows.
            if (mission.Scene.Length > 0 && !Footer.IsRoad(mission.Scene))
                yield return (SOURCE, $"mission {mission.Id} leads to '{mission.Scene}', which is no place");
        }
    }

    /// <summary>Reminders have a key to where they are done.</summary>
    private static IEnumerable<(string, string)> LostLinks()
    {
        // The same rule as for missions: empty is allowed, an unknown road is not.
        foreach (ReminderMaster reminder in new Masters(ContentFolder.Server).Rows<ReminderMaster>())
            if (reminder.challengeScene.Length > 0 && !Footer.IsRoad(reminder.challengeScene))
                yield return (
                    "content/tables/master/ReminderMaster.tsv",
                    $"reminder {reminder.reminderId} leads to '{reminder.challengeScene}', which is no place"
                );
    }
}
