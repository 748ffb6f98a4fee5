namespace Tavrin.Protocol.Master;

public class TextMaster
{
    public string id = ""; // the text id; search key of GetText
    public string text = ""; // the text, which may hold format items and embedded text ids
}
