using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>
/// "parameter/master". The queue sends this command as a GET without a body: the address carries idList and the server
/// version as a query string, or is the table's own download address.
/// </summary>
public class ApiTavrinRequestParameterMaster : ApiTavrinRequest
{
    // ids of up to 3 master-data tables; the only field that reaches the server, as the query value "versionIdList"
    public List<int> idList = [];

    // one table id as decimal text, set when that table comes from its own download address; the request has no body, so
    // this field is not sent
    public string versionIdList = "";
}

/// <summary>"parameter/master"</summary>
public class ApiTavrinResponseParameterMaster : ApiTavrinResponse
{
    public List<Records.Master> masterList = []; // one entry per table delivered
}

/// <summary>"parameter/version"</summary>
public class ApiTavrinResponseParameterVersion : ApiTavrinResponse
{
    public List<VersionInfo> version = []; // the server's master-data version list
}
