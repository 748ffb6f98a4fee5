namespace Tavrin.Protocol.Commands;

/// <summary>
/// "url/urlJson": the endpoint list, asked for before the first call and whenever the session was lost. Its fields are those of
/// UrlJsonInit.
/// </summary>
public class ApiTavrinResponseUrlUrlJson : ApiTavrinResponse
{
    public string api = "";
    public string resource = "";
    public string ugcResource = "";
    public string web = "";
    public string notice = "";
    public long noticeTime;
    public long closeChatTime;
}
