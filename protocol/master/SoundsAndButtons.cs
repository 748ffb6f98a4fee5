namespace Tavrin.Protocol.Master;

public class BgmMaster
{
    public int bgmId; // background-music id; key of GetData

    // where the music is offered: readers list the rows with 1 for stations and the rows with 2 in the course editor
    public int flag;
}

public class ButtonMaster
{
    public int buttonId; // key of GetButtonData
    public string buttonName = ""; // name of the button

    // the buttons under this one; the footer adds their notification badges to this button's badge
    public List<int> childrenButtonIdList = [];
}

public class ButtonLockMaster
{
    public int buttonId; // the locked button; key of GetButtonLock

    // the normal world map whose clearing opens the button; until then the tutorial manager treats the button as locked
    public int openedWorldMapId;
    public string openedTextId = ""; // text id of what the button opens; listed when the world map that opens it is cleared
}

public class HomeInformationMaster
{
    public int homeInformationId; // key of GetData
    public int informationType;
    public int reminderId;
    public int priority; // display order: the home screen shows the entries in ascending priority
    public int weight;
}
