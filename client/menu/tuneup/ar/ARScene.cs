namespace Tavrin.Client.Menu;

public sealed partial class ARScene
{
    /// <summary>The screen that the player comes from.</summary>
    public enum OpenType { TuneUpTop, DressUpTop, LaboTop, LaboResult, VisualBody, Num, Invalid }
}
