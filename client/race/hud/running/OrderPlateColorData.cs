/*
 * Holds a table from the scene that gives the font colour for the own racer and for the others.
 */
namespace Tavrin.Client.Race;

/// <summary>Colours of names in the running order.</summary>
public sealed class OrderPlateColorData : EngineObject
{
    public enum TargetID : byte
    {
        Player,
        Other,
    }

    [SceneData]
    public sealed class PlateColor
    {
        public TargetID ID;
        public Color FontColor = Color.Clear;
    }

    [SceneData]
    private PlateColor[] m_color_table = [];

    /// <summary>
    /// The first entry with the id wins; a missing one yields a new entry with Color.Clear, so
    /// callers needn't check for null.
    /// </summary>
    public PlateColor Get(TargetID id) => Array.Find(m_color_table, color => color.ID == id) ?? new PlateColor();
}
