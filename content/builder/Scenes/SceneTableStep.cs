using Tavrin.Engine;

namespace Tavrin.Content.Scenes;

/// <summary>What each scene needs and how it behaves. The table speaks in names of the game's code, so the game's check reads it.</summary>
internal sealed class SceneTableStep : Step
{
    public override string Name => "scene table";

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        [
            new Piece(
                "table",
                static build => build.BuiltIn("Scene/SceneTable", new TextAsset(build.Bytes("content/scenes/scenes.json"))),
                Given: ""
            ),
        ];
}
