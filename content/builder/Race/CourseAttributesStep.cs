using System.Text.Json;
using Tavrin.Content.Tables;
using Tavrin.Engine;

namespace Tavrin.Content.Race;

/// <summary>What each section adds to the attributes of a player's course, and from which amount on a course has one.</summary>
internal sealed class CourseAttributesStep : Step
{
    /// <summary>So much straight track behind a jump lets any machine land and settle: with less, the course asks for jumping, as the game's
    /// own courses with a jump do.</summary>
    private const float Landing = 3.5f;

    public override string Name => "course attributes";

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("table", Write, Given: "")];

    private static void Write(PieceBuild build)
    {
        object[] sections =
        [
            .. MenuCatalogue
                .Read(build)
                .Pieces.Where(piece => piece.Kind != "start")
                .Select(piece => new
                {
                    SectionID = piece.Id,
                    StraightPoint = piece.Kind == "straight" ? piece.Length : 0,
                    LandingPoint = piece.Kind == "jump" ? Landing : 0,
                    CornerAngle = (int)piece.Turn,
                    UphillPoint = piece.Kind == "slope" ? Math.Max((int)MathF.Round(piece.Profile![^1][1] * 100), 0) : 0,
                    KeepPoint = piece.Kind is "changer" or "bend" || IsWave(piece) ? 1 : 0,
                }),
        ];
        build.BuiltIn(
            "CourseEdit/CourseAttributes",
            new TextAsset(
                JsonSerializer.SerializeToUtf8Bytes(
                    new
                    {
                        Sections = sections,
                        Inspection = new
                        {
                            m_for_3_lane = Borders(straights: 9, angle: 720),
                            m_for_5_lane = Borders(straights: 10, angle: 720),
                        },
                    }
                )
            )
        );
    }

    private static bool IsWave(MenuCatalogue.Piece piece) => piece is { Kind: "straight", Profile: not null };

    private static object Borders(int straights, int angle) =>
        new
        {
            ForStraight = new { m_straights = straights, m_percentage = 90 },
            ForUphill = new { m_border_point = 50 },
            ForCorner = new { m_border_angle = angle },
            ForKeep = new { m_border_point = 4 },
            ForJump = new { },
        };
}
