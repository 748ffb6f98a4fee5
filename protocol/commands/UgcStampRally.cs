using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"ugc/stampRally/getStampRallyEvent"</summary>
public class ApiTavrinResponseUgcStampRallyGetStampRallyEvent : ApiTavrinResponse
{
    public SimpleStampRallyEvent? stampRally; // the stamp rally in force
}

/// <summary>"ugc/stampRally/home"</summary>
public class ApiTavrinRequestUgcStampRallyHome : ApiTavrinRequest
{
    public int isEffectPlay; // always 1
}

/// <summary>"ugc/stampRally/home"</summary>
public class ApiTavrinResponseUgcStampRallyHome : ApiTavrinResponse
{
    public StampRally? stampRally; // the player's stamp rally and its cards
    public List<SimpleItem> addItemList = []; // rewards granted
}

/// <summary>"ugc/stampRally/setUpAdFlag"</summary>
public class ApiTavrinResponseUgcStampRallySetUpAdFlag : ApiTavrinResponse
{
    public bool result; // true when the advert flag was set
}
