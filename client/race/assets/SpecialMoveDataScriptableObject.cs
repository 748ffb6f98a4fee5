/*
 * Finds special moves by ID with a binary search, or by component with a linear one. Initialize
 * must have sorted the list before GetData is called, because the search relies on ascending IDs.
 */
namespace Tavrin.Client.Race;

public enum AttachComponent
{
    None,
    TornadoController,
}

[SceneData]
public sealed class SpecialMoveData
{
    public short SpecialMoveID;
    public short HudCutinNo;
    public AttachComponent AttachComponent;
}

/// <summary>The special moves: what performs each, and which cut-in picture announces it.</summary>
public sealed class SpecialMoveDataScriptableObject : EngineObject
{
    private static readonly SpecialMoveData s_temp_data = new();
    private static readonly Comparer<SpecialMoveData> s_data_comparer = Comparer<SpecialMoveData>.Create(
        static (a, b) => a.SpecialMoveID - b.SpecialMoveID
    );

    [SceneData]
    private List<SpecialMoveData> m_special_move_datas = [];

    public void Initialize() => m_special_move_datas.Sort(s_data_comparer);

    public SpecialMoveData? GetData(int special_move_id)
    {
        s_temp_data.SpecialMoveID = (short)special_move_id;
        // An ID that does not survive the cast to short is refused: 65537 would wrap to 1 and find
        // the wrong move.
        int at = special_move_id == s_temp_data.SpecialMoveID ? m_special_move_datas.BinarySearch(s_temp_data, s_data_comparer) : -1;
        return at < 0 ? null : m_special_move_datas[at];
    }

    /// <summary>
    /// Gives 0 when no move uses the component.
    /// </summary>
    public short FindSpecialMoveID(AttachComponent component) =>
        m_special_move_datas.Find(data => data.AttachComponent == component)?.SpecialMoveID ?? 0;
}
