namespace Tavrin.Server;

/// <summary>
/// Something that other groups may want to count. <paramref name="Detail"/> says of what: a stage, a part, a category;
/// <paramref name="Value"/> is a size that isn't summed up, such as a new level.
/// </summary>
public readonly record struct Happening(string Name, long Amount = 1, long Detail = 0, long Value = 0);

/// <summary>
/// Tells every group what happened. A name with a point in it, such as "race.win", is a counter that missions and titles can watch.
/// Others, such as "evolved", are for groups that look for them; MissionCommands makes counters of most.
/// </summary>
public sealed class Happenings(Request request)
{
    /// <summary>When it came about: races of the season are settled later, sometimes in the next one.</summary>
    public long At { get; set; } = request.Now;

    public void Raise(string name, long amount = 1, long detail = 0, long value = 0)
    {
        Happening happening = new(name, amount, detail, value);
        foreach (CommandGroup group in request.Server.Groups)
            group.Happened(request, happening);
    }
}
