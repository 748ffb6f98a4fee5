using Tavrin.Client.Network;
using Tavrin.Client.Shell;
using Tavrin.Engine;

namespace Tavrin.Client;

/// <summary>What the client must know from outside.</summary>
/// <param name="ServerAddress">Where the game server answers, such as http://127.0.0.1:41733.</param>
/// <param name="HasDebugLauncher">F12 or three fingers open the panel for development.</param>
public sealed record ClientOptions(string ServerAddress, bool HasDebugLauncher = true);

/// <summary>The way into the client: loads the first scene, which does all the rest.</summary>
public static class ClientStart
{
    /// <summary>Workers read the first screens while the server beside the game still starts.</summary>
    public static void Prepare(App app)
    {
        foreach (string scene in new[] { "Boot", "Resident", "Attention", "Title" }) app.Assets.LoadAsync<NodeTemplate>("Scenes/" + scene);
    }

    public static void Run(App app, ClientOptions options)
    {
        App.AddComponentAssembly(typeof(ClientStart).Assembly);
        DataAsset.Get<HTTPQueueSetting>().json_url = options.ServerAddress + "/url.json";
        DebugLauncher.IsOffered = options.HasDebugLauncher;
        Ui.YoutubePlayer.FindFilm = Race.OpeningFilm.Find;
        app.Start();
        app.Scenes.LoadAsync("Boot");
        if (!app.Options.IsHeadless) Race.RaceRehearsal.Begin();
    }
}
