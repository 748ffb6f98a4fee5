/*
 * Tints the graphics of its subtree with a grey and puts their colours back. The plain colours are
 * stored per graphic at creation, and both states are computed from that store, so greying twice
 * does not darken twice. A graphic added later joins at the next collection.
 */
namespace Tavrin.Client.Ui;

/// <summary>Greys out everything below it.</summary>
public sealed class GraphicsGrayout : Component
{
    [SceneData]
    private Color grayoutColor = Color.FromBytes(96, 96, 96);
    private readonly Dictionary<Graphic, Color> graphicsColor = [];
    private bool grayoutValue;

    public bool grayout
    {
        get => grayoutValue;
        set
        {
            grayoutValue = value;
            Apply();
        }
    }

    protected override void OnCreated() => CollectInteractiveGraphicsColor();

    /// <summary>Takes the colours below as they are without the grey.</summary>
    public void CollectInteractiveGraphicsColor()
    {
        // The grey has to be off while reading, or darkened colours would be stored as the plain
        // ones.
        bool grey = grayoutValue;
        grayout = false;
        graphicsColor.Clear();
        foreach (Graphic graphic in GameObject.GetComponentsInChildren<Graphic>(true))
            graphicsColor[graphic] = graphic.Color;
        grayout = grey;
    }

    private void Apply()
    {
        foreach ((Graphic graphic, Color color) in graphicsColor)
            if (graphic != null)
                graphic.Color = grayoutValue ? color * grayoutColor : color;
    }
}
