namespace Tavrin.Client.Menu;

/// <summary>How drawn items can be revealed.</summary>
public sealed class MenuGashaResultDemoData : EngineObject
{
    public const string PATH = "Menu/Gasha/GashaResultDemoData";

    /// <summary>One way to open: the picture of its lid, the light behind it, its sounds.</summary>
    [SceneData]
    public sealed class DemoPattern
    {
        /// <summary>The state in which the lid stands.</summary>
        public string AnimStateName = "";
        public Sprite? Blur1Sprite;
        public Sprite? Blur2Sprite;
        public Sprite? BgSprite;
        public int ShutterSE;
        public int ResultSE;
    }

    [SceneData]
    private DemoPattern[] m_demo_pattern_list = [];

    /// <summary>By rarity.</summary>
    [SceneData]
    private Sprite?[] m_rarity_sprite_list = [];

    public DemoPattern[] DemoPatternList => m_demo_pattern_list;
    public Sprite?[] RaritySpriteList => m_rarity_sprite_list;
}
