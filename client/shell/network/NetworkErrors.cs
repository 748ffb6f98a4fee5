namespace Tavrin.Client.Shell;

/// <summary>What the player gets to see of a server's error.</summary>
internal static class NetworkErrors
{
    /// <summary>Answers whether the error ends the flow: everything is dropped then, and the title follows.</summary>
    public static bool React(HTTPConnection call)
    {
        int code = call.Result;
        string message = call.Header?.message ?? "";
        string text = $"{(message.Length > 0 ? message : TextTable.GetText("TEXT_ID_NETWORK_UNKNOWN_ERROR"))}({code})";
        switch (code)
        {
            case ErrorCode.MAINTENANCE_TYPE_FULL_FUNCTION:
                MaintenanceNotice.Show(message, SceneStock.Contains(SceneID.Title));
                return true;
            case ErrorCode.APP_VERSION_PERMISSION_ERROR:
                NetworkDialogs.Current.ShowMessage(TextTable.GetText("TEXT_ID_NEEDS_APPLICATION_UPDATE"), OpenStore);
                return true;
            case ErrorCode.GAME_USER_NOT_FOUND_USER when call.Command == "user/login":
                OfferNewRacer();
                return true;
            case ErrorCode.MAINTENANCE_TYPE_SPECIFIED_FUNCTION:
                MaintenanceNotice.ShowClosedFeature(message);
                return false;
        }
        if (call.IsForceBackToTitleOnError || message.Length == 0 || code is ErrorCode.ERROR_RESULT or ErrorCode.TOKEN_INVALID_ERROR)
        {
            ExceptionBoardHolder.NotifyException(text);
            return true;
        }
        if (!call.IsRefresh && !call.IsToldByCaller)
            NetworkDialogs.Current.ShowMessage(text);
        return false;
    }

    /// <summary>The player has come to another server, or this one has lost its data. Either way it goes on at the title.</summary>
    private static void OfferNewRacer()
    {
        ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.UnderMaintenance); // nothing is asked meanwhile
        NetworkDialogs.Current.AskNewRacer(TextTable.GetText("TEXT_ID_ACCOUNT_UNKNOWN"), static is_wanted =>
        {
            if (is_wanted)
                AccountRecord.BeginAnew();
            ErrorTransition.ReadyTransitionTitle();
            CoroutineHelper.StartStaticCoroutine(ErrorTransition.TransitionTitle());
        });
    }

    private static void OpenStore()
    {
        AndroidPluginBridge.Bridge?.OpenURLAndFinishApplication(URLList.Load().GetURL(URLList.Destination.StoreOnAndroid));
        App.Current.Quit();
    }
}
