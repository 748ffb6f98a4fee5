namespace Tavrin.Client.Corvane;

/// <summary>How a consent flow ended. HTTP states of the service stand for themselves.</summary>
public static class ErrorCode
{
    /// <summary>No request could be built, or its answer had no body.</summary>
    public const int FATAL_ERROR = -1;
    public const int SUCCESS = 0,
        UNKNOWN = 1,
        NOT_FINISHED = 2,
        NETWORK_ERROR = 10;
    public const int HTTP_BADREQUEST = 400,
        HTTP_UNAUTHORIZED = 401,
        HTTP_FORBIDDEN = 403,
        HTTP_NOTFOUND = 404,
        HTTP_SERVER_ERROR = 500,
        HTTP_SERVER_MAINTENANCE = 503;
    public const int RESPONSE_IS_EMPTY = 1000,
        RESPONSE_PARSE_ERROR = 1001;
    public const int GAME_URL_ERROR = 100000,
        GAME_TOKEN_ERROR = 110000;
    public const int CORVANE_TERM_URL = 200000,
        CORVANE_CONSENT_INFO = 210000,
        CORVANE_CONSENT_UPLOAD = 220000;

    public static bool IsError(int code) => code != SUCCESS;

    /// <summary>On the game's side: its addresses or the token.</summary>
    public static bool IsGameError(int code) => code is GAME_URL_ERROR or GAME_TOKEN_ERROR;

    /// <summary>On the side of the consent service, or on the way to it.</summary>
    public static bool IsCorvaneError(int code) => IsError(code) && !IsGameError(code);
}
