namespace Tavrin.Client.Race;

/// <summary>The paints of the game: colours by number, and finishes whose alpha tells shaders how they shine. Both ascend by number.</summary>
public sealed class MaterialColorScriptableObject : EngineObject
{
    [SceneData]
    public sealed class ColorData
    {
        public int ID;
        public string Name = "";
        public Color Color1, Color2;
        public int CharacterColor;
    }

    [SceneData]
    public sealed class MaterialData
    {
        public int ID;
        public string Name = "";
        public float Alpha = 1;
    }

    [SceneData] private List<ColorData> m_color_tables = [];
    [SceneData] private List<MaterialData> m_material_tables = [];

    public IReadOnlyList<ColorData> ColorTables => m_color_tables;
    public IReadOnlyList<MaterialData> MaterialTables => m_material_tables;

    public ColorData? FindColor(int id) => Find(m_color_tables, id, static row => row.ID);
    public MaterialData? FindMaterial(int id) => Find(m_material_tables, id, static row => row.ID);

    private static T? Find<T>(List<T> rows, int id, Func<T, int> key) where T : class
    {
        int low = 0, high = rows.Count - 1;
        while (low <= high)
        {
            int middle = (low + high) / 2, found = key(rows[middle]);
            if (found == id) return rows[middle];
            if (found < id) low = middle + 1; else high = middle - 1;
        }
        return null;
    }
}
