/*
 * Finds colours and finishes by ID through one binary search shared by two tables. The index
 * methods give a position or -1, and the row methods turn that into a row or null. Nothing here
 * sorts or checks the tables, so rows out of order may not be found.
 */
namespace Tavrin.Client.Race;

/// <summary>The paints of the game: colours by number, and finishes whose alpha tells shaders how they shine. Both ascend by
/// number.</summary>
public sealed class MaterialColorScriptableObject : EngineObject
{
    [SceneData]
    public sealed class ColorData
    {
        public int ID;
        public string Name = "";
        public Color Color1,
            Color2;
        public int CharacterColor;
    }

    [SceneData]
    public sealed class MaterialData
    {
        public int ID;
        public string Name = "";
        public float Alpha = 1;
    }

    [SceneData]
    private List<ColorData> m_color_tables = [];

    [SceneData]
    private List<MaterialData> m_material_tables = [];

    public IReadOnlyList<ColorData> ColorTables => m_color_tables;
    public IReadOnlyList<MaterialData> MaterialTables => m_material_tables;

    /// <summary>Below 0 when there is no such colour.</summary>
    public int FindIndexColor(int id) => FindIndex(m_color_tables, id, static row => row.ID);

    public int FindIndexMaterial(int id) => FindIndex(m_material_tables, id, static row => row.ID);

    /// <summary>
    /// A miss arrives as -1, for which ElementAtOrDefault gives null instead of throwing.
    /// </summary>
    public ColorData? FindColor(int id) => m_color_tables.ElementAtOrDefault(FindIndexColor(id));

    public MaterialData? FindMaterial(int id) => m_material_tables.ElementAtOrDefault(FindIndexMaterial(id));

    /// <summary>
    /// With IDs 10, 20, 30, 40 and 30 wanted, middle is 1 (20), so low becomes 2; then middle is 2
    /// and is returned. An empty table starts with high at -1 and skips the loop.
    /// </summary>
    private static int FindIndex<T>(List<T> rows, int id, Func<T, int> key)
    {
        int low = 0,
            high = rows.Count - 1;
        while (low <= high)
        {
            int middle = (low + high) / 2,
                found = key(rows[middle]);
            if (found == id)
                return middle;
            if (found < id)
                low = middle + 1;
            else
                high = middle - 1;
        }
        return -1;
    }
}
