using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>
/// "present/checkPresent". Sent after login flows and by the queue's re-login path; the client only needs its success.
/// </summary>
public class ApiTavrinResponsePresentCheckPresent : ApiTavrinResponse;

/// <summary>"present/filterList"</summary>
public class ApiTavrinRequestPresentFilterList : ApiTavrinRequest;

/// <summary>"present/filterList"</summary>
public class ApiTavrinResponsePresentFilterList : ApiTavrinResponse
{
    public List<PresentFilter> filterList = []; // the filters of the present box
}

/// <summary>"present/presentList"</summary>
public class ApiTavrinRequestPresentPresentList : ApiTavrinRequest
{
    public List<int> filterIds = []; // ids of the filters applied

    // page number from 0: the presents already listed divided by the page size of the last answer; 0 when the list starts
    // again
    public int page;
    public string sort = ""; // "asc" or "desc"
}

/// <summary>"present/presentList"</summary>
public class ApiTavrinResponsePresentPresentList : ApiTavrinResponse
{
    public List<Present> presentList = []; // the page of presents
    public int getLimit; // page size; a page with fewer presents, or none, is the last
}

/// <summary>"present/received"</summary>
public class ApiTavrinRequestPresentReceived : ApiTavrinRequest
{
    public List<long> userPresentIdList = []; // the presents taken
}

/// <summary>"present/received"</summary>
public class ApiTavrinResponsePresentReceived : ApiTavrinResponse
{
    public List<long> receivedPresentIdList = []; // the presents actually received
}

/// <summary>"present/receivedAll"</summary>
public class ApiTavrinRequestPresentReceivedAll : ApiTavrinRequest
{
    public List<int> filterIds = []; // the filters applied
}

/// <summary>"present/receivedAll"</summary>
public class ApiTavrinResponsePresentReceivedAll : ApiTavrinResponse
{
    public List<Present> presentList = []; // the presents received
    public int presentCount; // presents that matched
    public int receivedCount; // presents received; the difference is reported as presents left
}

/// <summary>"present/receivedLog"</summary>
public class ApiTavrinRequestPresentReceivedLog : ApiTavrinRequest
{
    public List<int> filterIds = []; // the filters applied
    public string sort = ""; // always "desc"
    public int page; // page of the log, counted as for the present list
}

/// <summary>"present/receivedLog"</summary>
public class ApiTavrinResponsePresentReceivedLog : ApiTavrinResponse
{
    public List<Present> presentList = []; // the page of received presents
}
