namespace Tavrin.Server.Races;

/// <summary>The fastest time ever, whoever drove it: a player of this server or the strongest of the people.</summary>
public sealed class CourseRecords(Request request)
{
    public static string BoardOf(long of) => $"best:{of}";

    /// <param name="of">The number under which players keep their best times there: a course's or a stage's.</param>
    public BoardLine Of(CatalogueCourse course, long of)
    {
        Board board = new(request, BoardOf(of), request.Server.People.TimesOn(course).Take(1), isTime: true);
        if (request.Service<RaceMachines>().Best(of) is { } own)
            board.Enter(own.Time);
        return board.Top(1)[0];
    }
}
