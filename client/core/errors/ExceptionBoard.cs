/*
 * Holds the current error of the client and answers what it means for the flow and which text to
 * show. ExceptionBoard keeps the type and message as one immutable post that is replaced whole;
 * ExceptionBoardHolder publishes the board of its scene through static members. A post stays until
 * another replaces it, a recovery is notified or the board is disabled.
 */
namespace Tavrin.Client.Core;

/// <summary>The one place where a condition that ends the flow is posted. The last post wins.</summary>
public sealed class ExceptionBoard : DataAsset
{
    /// <summary>
    /// The numbers matter: HasError compares them, so a new value from 2 upwards leads back to the
    /// title unless it is excluded there.
    /// </summary>
    public enum ExceptionType
    {
        None = 0,
        UnderMaintenance = 1,
        HasErrorMessage = 2,
        HttpConnectionUnknownError = 3,
        AssetBundleDownloadError = 4,
        AccountDataOverWriteError = 5,
        ServerUpdatedError = 6,
        UnknownError = 7,
        TutorialError = 8,
        LocalFileIOError = 9,
        AccountDelete = 11,
        AskRetryConnection = 12,
        ServiceError = 13,
    }

    // One reference: a post from another thread is never seen by halves.
    private sealed record Post(ExceptionType Type, string Message);

    /// <summary>
    /// Volatile, so that other threads see a new post at once.
    /// </summary>
    private volatile Post m_post = new(ExceptionType.None, Message: "");

    public ExceptionType CurrentException => m_post.Type;
    public string WrittenExceptionMessage => m_post.Message;
    /// <summary>
    /// Wider than HasError: UnderMaintenance and AskRetryConnection count here but not there.
    /// </summary>
    public bool HasException => CurrentException != ExceptionType.None;

    /// <summary>Leads back to the title.</summary>
    public bool HasError => CurrentException is >= ExceptionType.HasErrorMessage and not ExceptionType.AskRetryConnection;
    public bool IsNetworkServiceError => CurrentException == ExceptionType.ServiceError;

    /// <summary>
    /// Empty for what has no text here: no error, maintenance, a question about retrying and a
    /// service error.
    /// </summary>
    public string CurrentErrorMessage =>
        CurrentException switch
        {
            ExceptionType.HasErrorMessage => WrittenExceptionMessage,
            ExceptionType.HttpConnectionUnknownError or ExceptionType.AccountDataOverWriteError or ExceptionType.UnknownError => TextOf(
                "TEXT_ID_NETWORK_UNKNOWN_ERROR"
            ),
            ExceptionType.AssetBundleDownloadError => TextOf("TEXT_ID_ERROR_ASSETBUNDLE_DOWNLOAD"),
            ExceptionType.ServerUpdatedError => TextOf("TEXT_ID_SERVER_UPDATED"),
            ExceptionType.TutorialError => TextOf("TEXT_ID_TUTORIAL_ERROR"),
            ExceptionType.LocalFileIOError => TextOf("TEXT_ID_FILEIO_ERROR"),
            ExceptionType.AccountDelete => TextOf("TEXT_ID_ACCOUNT_DELETED"),
            _ => "",
        };

    /// <summary>
    /// Without a text lookup, or when it finds none, the identifier itself is shown.
    /// </summary>
    private static string TextOf(string id) => App.Current.Interface.TextOf?.Invoke(id) ?? id;

    /// <summary>
    /// Carries the earlier message along, which CurrentErrorMessage shows only for HasErrorMessage.
    /// </summary>
    public void NotifyException(ExceptionType type) => m_post = new Post(type, m_post.Message);

    /// <summary>
    /// Any text posted this way makes the type HasErrorMessage, which HasError counts.
    /// </summary>
    public void NotifyException(string message) => m_post = new Post(ExceptionType.HasErrorMessage, message);

    public void NotifyExceptionRecovery() => m_post = new Post(ExceptionType.None, Message: "");

    protected override void OnDisabled() => NotifyExceptionRecovery();
}

/// <summary>Access to the board from everywhere; without the resident scene there is no error and posts are dropped.</summary>
public sealed class ExceptionBoardHolder : Component
{
    /// <summary>
    /// Set only between OnCreated and OnDestroyed; the static members read it once per call, so it
    /// can't turn null between the check and the use.
    /// </summary>
    private static volatile ExceptionBoard? s_board;

    [SceneData]
    private ExceptionBoard? m_Exception_board;

    public static ExceptionBoard? ExceptionBoard => s_board;
    public static ExceptionBoard.ExceptionType CurrentException => s_board?.CurrentException ?? Core.ExceptionBoard.ExceptionType.None;
    public static bool HasException => s_board?.HasException ?? false;
    public static bool HasError => s_board?.HasError ?? false;
    public static bool IsNetworkServiceError => s_board?.IsNetworkServiceError ?? false;
    public static string CurrentErrorMessage => s_board?.CurrentErrorMessage ?? "";

    public static void NotifyException(ExceptionBoard.ExceptionType type) => s_board?.NotifyException(type);

    public static void NotifyException(string message) => s_board?.NotifyException(message);

    public static void NotifyExceptionRecovery() => s_board?.NotifyExceptionRecovery();

    /// <summary>
    /// The board assigned in the scene comes first; the shared data asset stands in when there is
    /// none.
    /// </summary>
    protected override void OnCreated() => s_board = m_Exception_board ??= DataAsset.Get<ExceptionBoard>();

    protected override void OnDestroyed() => s_board = null;
}
