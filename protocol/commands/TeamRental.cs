using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"team/rental/delete"</summary>
public class ApiTavrinRequestTeamRentalDelete : ApiTavrinRequest;

/// <summary>"team/rental/delete"</summary>
public class ApiTavrinResponseTeamRentalDelete : ApiTavrinResponse;

/// <summary>
/// "team/rental/list". Also used by PvP entry (bodies rented from team members) and by the menu library MenuUtility when it
/// resolves the instance ids of rented bodies.
/// </summary>
public class ApiTavrinRequestTeamRentalList : ApiTavrinRequest
{
    public int teamid; // the team (the field name is all lower case)
}

/// <summary>"team/rental/list"</summary>
public class ApiTavrinResponseTeamRentalList : ApiTavrinResponse
{
    public List<UserRegistedBody> userRegistedBodyList = []; // bodies the members offer for rent
}

/// <summary>"team/rental/set"</summary>
public class ApiTavrinRequestTeamRentalSet : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the body offered for rent
    public int itemId; // item id of that body
}

/// <summary>"team/rental/set"</summary>
public class ApiTavrinResponseTeamRentalSet : ApiTavrinResponse;
