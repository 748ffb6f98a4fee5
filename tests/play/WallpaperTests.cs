/*
 * Checks that a garage wallpaper replaces the global environment texture while it exists, can
 * change its picture, and puts the former texture back once its object is destroyed.
 */
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

public sealed class WallpaperTests(RunningGame game) : IClassFixture<RunningGame>
{
    [Fact]
    public void A_garage_takes_another_look_and_gives_it_back()
    {
        PropertySet globals = game.App.Drawing.Globals;
        Texture? before = globals.GetTexture(ResourceUtility.EnvTexturePropertyID);
        var node = new GameObject("wall", typeof(Image), typeof(MenuPitboxWallpaper));
        Image image = node.GetComponent<Image>()!;
        game.FramesUntil(() => image.Sprite is not null);
        Sprite first = image.Sprite!;
        Assert.NotSame(before, globals.GetTexture(ResourceUtility.EnvTexturePropertyID));
        node.GetComponent<MenuPitboxWallpaper>()!.DirectChange(2);
        game.FramesUntil(() => image.Sprite != first);
        EngineObject.Destroy(node);
        // Destruction is followed by a frame before the check, so that the wallpaper's clean-up
        // has had its turn.
        game.App.RunFrame();
        Assert.Same(before, globals.GetTexture(ResourceUtility.EnvTexturePropertyID));
    }
}
