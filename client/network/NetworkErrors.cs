/*
 * Maps a failed call's result code to what the player sees and to whether the flow ends; three
 * codes have notices of their own.
 */
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;

namespace Tavrin.Client.Network;

/// <summary>What the player gets to see of a server's error.</summary>
internal static class NetworkErrors
{
    /// <summary>Answers whether the error ends the flow: everything is dropped then, and the title follows.</summary>
    public static bool React(HTTPConnection call)
    {
        int code = call.Result;
        string message = call.Header?.message ?? "";
        // Message "Full" with code 12 gives "Full(12)"; a missing header or empty message puts the
        // unknown-error text before the code.
        string text = $"{(message.Length > 0 ? message : TextTable.GetText("TEXT_ID_NETWORK_UNKNOWN_ERROR"))}({code})";
        switch (code)
        {
            case ErrorCode.MAINTENANCE_TYPE_FULL_FUNCTION:
                MaintenanceNotice.Show(message);
                return true;
            case ErrorCode.APP_VERSION_PERMISSION_ERROR:
                NetworkDialogs.Current.ShowMessage(TextTable.GetText("TEXT_ID_NEEDS_APPLICATION_UPDATE"), OpenStore);
                return true;
            case ErrorCode.MAINTENANCE_TYPE_SPECIFIED_FUNCTION:
                MaintenanceNotice.ShowClosedFeature(message);
                return false;
        }
        // An error without a server message ends the flow even when the call doesn't force it;
        // otherwise the player reads the dialog and stays.
        if (call.IsForceBackToTitleOnError || message.Length == 0 || code is ErrorCode.ERROR_RESULT or ErrorCode.TOKEN_INVALID_ERROR)
        {
            ExceptionBoardHolder.NotifyException(text);
            return true;
        }
        NetworkDialogs.Current.ShowMessage(text);
        return false;
    }

    /// <summary>
    /// Runs when the update message is closed; without a bridge the store is skipped and the game
    /// just quits.
    /// </summary>
    private static void OpenStore()
    {
        AndroidPluginBridge.Bridge?.OpenURLAndFinishApplication(URLList.Load().GetURL(URLList.Destination.StoreOnAndroid));
        App.Current.Quit();
    }
}
