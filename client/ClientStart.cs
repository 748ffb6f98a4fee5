namespace Tavrin.Client;

/// <summary>What the client must know from outside.</summary>
/// <param name="ServerAddress">Where the game server answers, such as http://127.0.0.1:41733.</param>
/// <param name="HasDebugLauncher">F12 or three fingers open the panel for development.</param>
/// <param name="FindLostAccount">Of the server beside the game: gives its own player back when the record of the account can't be read any
/// more. None for a server elsewhere.</param>
public sealed record ClientOptions(
    string ServerAddress,
    bool HasDebugLauncher = true,
    Func<(uint user_id, string password, long contact_id)?>? FindLostAccount = null
);

/// <summary>The way into the client: loads the first scene, which does all the rest.</summary>
public static class ClientStart
{
    /// <summary>Workers read the first screens while the server beside the game still starts.</summary>
    public static void Prepare(App app)
    {
        foreach (string scene in new[] { "Boot", "Resident", "Attention", "Title" })
            app.Assets.LoadAsync<NodeTemplate>("Scenes/" + scene);
    }

    public static void Run(App app, ClientOptions options)
    {
        App.AddComponentAssembly(typeof(ClientStart).Assembly);
        DataAsset.Get<HTTPQueueSetting>().json_url = options.ServerAddress + "/url.json";
        app.Drawing.Ground = Color.Parse("062B28"); // the mat's: between two screens there is no black hole
        DebugLauncher.IsOffered = options.HasDebugLauncher;
        AndroidPluginBridge.ShowReminder = static text =>
            !App.Current.Window.IsHidden && !SceneStock.Contains(SceneID.Race) && Ui.PlatformToast.ShowLong(text);
        AndroidPluginBridge.AskForSignIn = Menu.SignInDialog.Open;
        BrowserPage.NotOpened = static page =>
        {
            App.Current.Input.Clipboard = page;
            NetworkDialogs.Current.ShowMessage(TextTable.GetText("TEXT_ID_UI_PAGE_NOT_OPENED"));
        };
        Race.IResultWindows.Current = new Menu.ResultWindows();
        Ui.YoutubePlayer.FindFilm = Race.OpeningFilm.Find;
        ErrorNotice.NetworkServiceError = Menu.NetworkServiceError.Execute;
        bool is_own = options.FindLostAccount is not null;
        AccountRecord.SetServer(is_own ? "" : options.ServerAddress, () => options.FindLostAccount?.Invoke() is { } lost
                ? new AccountRecord
                {
                    ID = lost.user_id,
                    Password = lost.password,
                    ContactID = lost.contact_id,
                }
                : null);
        app.Start();
        app.Scenes.LoadAsync("Boot");
        if (!app.Options.IsHeadless)
            Race.RaceRehearsal.Begin();
    }

    /// <summary>A link was opened while the game runs. A friend's room is reached by way of home: now, or when the player comes there
    /// next.</summary>
    public static void Open(string link)
    {
        App.Current.Link = link;
        UserDataHolder.UserInfo.InitializeRoomNo();
        if (!Menu.PitBoxScene.IsInvited || SceneStock.IsActiveScene(SceneID.Pitbox))
            return;
        if (Menu.Footer.GetFacade()?.IsWayHomeFree == true)
            Menu.PitBoxScene.ChangeScene();
        else
            Ui.PlatformToast.ShowLong(TextTable.GetText("TEXT_ID_UI_ROOM_FROM_HOME"));
    }
}
