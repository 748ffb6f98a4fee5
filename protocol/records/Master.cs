namespace Tavrin.Protocol.Records;

/// <summary>The body of one master-data table on its way to the client.</summary>
public class Master
{
    public string type = ""; // the row record's name; says which table the body belongs to
    public int id;
    public string response = ""; // JSON text of an array of rows
}
