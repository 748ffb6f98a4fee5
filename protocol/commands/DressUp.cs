using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"dressUp/coloring"</summary>
public class ApiTavrinRequestDressUpColoring : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the body coloured
    public int consumeItemId; // item id of the colour item used
}

/// <summary>"dressUp/coloring"</summary>
public class ApiTavrinResponseDressUpColoring : ApiTavrinResponse
{
    public List<MachineDressUp> dressUpList = []; // the body's dress-up after the change
}

/// <summary>"dressUp/dressUpList"</summary>
public class ApiTavrinRequestDressUpDressUpList : ApiTavrinRequest
{
    public int itemId; // item id of the body
}

/// <summary>"dressUp/dressUpList"</summary>
public class ApiTavrinResponseDressUpDressUpList : ApiTavrinResponse
{
    public List<DressUp> dressUpList = []; // dress-ups available for the body
    public int lighteningLimit; // limit of lightening steps
}

/// <summary>"dressUp/lightening"</summary>
public class ApiTavrinRequestDressUpLightening : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the body

    // DressUp value: DRESS_UP_TYPE_LIGHTENING_1 30 to..._4 33 (colour 10 and sticker 20 are the other types)
    public int dressUpType;
}

/// <summary>"dressUp/lightening"</summary>
public class ApiTavrinResponseDressUpLightening : ApiTavrinResponse
{
    public List<MachineDressUp> dressUpList = []; // the body's dress-up after the change
}

/// <summary>"dressUp/sticker"</summary>
public class ApiTavrinRequestDressUpSticker : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the body
    public int consumeItemId; // item id of the sticker used
}

/// <summary>"dressUp/sticker"</summary>
public class ApiTavrinResponseDressUpSticker : ApiTavrinResponse
{
    public List<MachineDressUp> dressUpList = []; // the body's dress-up after the change
}

/// <summary>"dressUp/stylingMesh"</summary>
public class ApiTavrinRequestDressUpStylingMesh : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the body
    public int consumeItemId; // item id of the body option used
    public int dressUpType; // DressUp value of the option's type
}

/// <summary>"dressUp/stylingMesh"</summary>
public class ApiTavrinResponseDressUpStylingMesh : ApiTavrinResponse
{
    public List<MachineDressUp> dressUpList = []; // the body's dress-up after the change
}
