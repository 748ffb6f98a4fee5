/*
 * Checks which attribute numbers a parser finds for a course from its sections, its effect and
 * whether it is closed. The constructor gives the parser a small section table and one set of
 * borders for three lanes. Each test then fills in the border it needs and calls Of, which builds
 * the course, parses it and joins the numbers found.
 */
using Tavrin.Client.Menu;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Client.Menu;

public sealed class CourseAttributeTests
{
    private const int Straight = 30110100,
        Curve = 30120300,
        Jump = 30130300,
        Short = 30110200;

    private readonly AttributeParser m_parser = new();
    /// <summary>
    /// The parser gets this object in the constructor and the tests change it afterwards, so it has
    /// to be read at the time of parsing.
    /// </summary>
    private readonly InspectionDataSet m_borders = new();

    public CourseAttributeTests() =>
        m_parser.Use(
            new CourseAttributeData
            {
                Sections =
                [
                    new CursorData { SectionID = Straight, StraightPoint = .5f },
                    new CursorData { SectionID = Short, StraightPoint = .6f },
                    new CursorData
                    {
                        SectionID = Curve,
                        CornerAngle = 90,
                        WaveEffect = 1,
                    },
                    new CursorData { SectionID = Jump, LandingPoint = 1 },
                ],
                Inspection = new InspectionDataObject { m_for_3_lane = m_borders },
            }
        );

    private string Of(bool is_closed, int effect, params int[] sections)
    {
        // The 99 is there to be cleared: it is missing from the expected results, so Parse must
        // empty the list before filling it.
        List<int> found = [99];
        Assert.True(
            m_parser.Parse(
                new Course { effect = effect, sectionList = [.. sections.Select(id => new CourseSection { itemId = id })] },
                found,
                is_closed
            )
        );
        return string.Join(' ', found);
    }

    [Fact]
    public void Straights_go_on_round_the_loop()
    {
        m_borders.ForStraight = new() { m_straights = 4, m_percentage = 100 };
        int[] sections = [Straight, Straight, Curve, Straight, Straight, Straight];
        // Open, the longest run of straights is 3 and misses the border of 4. Closed, the last 3
        // join the first 2 across the seam, which makes 5 and adds attribute 1.
        Assert.Equal(("10", "10 1"), (Of(is_closed: false, 0, sections), Of(is_closed: true, 0, sections)));
        Assert.Equal("1", Of(is_closed: false, effect: 0, Straight, Straight, Straight, Straight));
    }

    [Fact]
    public void A_jump_wants_straight_track_behind_it()
    {
        m_borders.ForJump = new();
        // The jump needs 1 of straight track behind it. One Straight gives .5, so attribute 5 is
        // set; Straight and Short give 1.1 and it is not.
        Assert.Equal(
            ("10 5", "10"),
            (
                Of(is_closed: false, effect: 0, Curve, Jump, Straight, Curve),
                Of(is_closed: false, effect: 0, Curve, Jump, Straight, Short, Curve)
            )
        );
        // Open, nothing follows the jump. Closed, the track goes on with the two Short sections at
        // the start, 1.2 in all, which is enough.
        Assert.Equal(
            ("10 5", "10"),
            (Of(is_closed: false, effect: 0, Short, Short, Curve, Jump), Of(is_closed: true, effect: 0, Short, Short, Curve, Jump))
        );
    }

    [Fact]
    public void Rain_is_slippery_and_what_isnt_known_counts_as_nothing()
    {
        m_borders.ForKeep = new() { m_border_point = 100 };
        // Neither 30150100 nor 99 is in the section table, yet Parse still succeeds and reports
        // what the effect brings. A course that is null makes it return false.
        Assert.Equal("6 4", Of(is_closed: true, 1, Straight, 30150100));
        Assert.Equal("11", Of(is_closed: true, 2, 99));
        Assert.False(m_parser.Parse(target_data: null, [], is_closed_course: true));
    }
}
