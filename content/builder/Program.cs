using System.Diagnostics;
using Tavrin.Content;
using Tavrin.Content.Models;

// preview <model> <out.png>: draws a model, or a sheet of them, without a graphics card.
// build: what changed. late: what takes minutes (music), piece by piece, while others may build. check: like build, then lists every
// problem.
string mode = args.Length > 0 ? args[0] : "build";
if (mode is not ("build" or "late" or "check" or "preview") || mode == "preview" && args.Length < 3)
{
    Console.Error.WriteLine(
        """
        build, late, check, or preview <model> <out.png>; models are machines, machine:Splinter, parts:130, items, stickers, places,
        track3, track5, a piece of track by its id, course:1007:stadium
        """
    );
    return 2;
}

string? root = Directory.GetCurrentDirectory();
while (root is not null && !File.Exists(Path.Combine(root, "Tavrin.slnx")))
{
    root = Path.GetDirectoryName(root);
}
if (root is null)
{
    Console.Error.WriteLine("start the builder inside the project's folder");
    return 2;
}

if (mode == "preview")
{
    return PreviewCommand.Run(root, args[1..]);
}

var watch = Stopwatch.StartNew();
string cache = Directory.CreateDirectory(Path.Combine(root, ".cache")).FullName;
string target = Path.Combine(root, "build", "content");
Builder builder;
try
{
    if (mode == "late")
    {
        // A second one would only make the same once more.
        using FileStream? alone = Lock(Path.Combine(cache, "late.lock"));
        if (alone is null)
            return 0;
        builder = new Builder(root, Builder.FindSteps());
        await builder.RunLate(TakeTurn, (step, made) => Packaging.Add(builder, target, step, made));
    }
    else
    {
        using FileStream turn = await TakeTurn();
        builder = new Builder(root, Builder.FindSteps());
        await builder.Run();
        Packaging.Write(builder, target);
    }
}
catch (IOException e) when (Disk.IsFull(e))
{
    Console.WriteLine("content: the disk is full");
    return 1;
}

IReadOnlyList<Problem> shown = mode == "check" ? builder.Problems : builder.Failures;
foreach (Problem problem in shown)
{
    Console.WriteLine(problem);
}
if (shown.Count > 0 && builder.FollowingCount is > 0 and int more)
{
    Console.WriteLine($"{more} more may only follow from these");
}
if (mode == "check")
{
    Console.WriteLine($"problems: {shown.Count}");
}
else if (builder.BuiltCount > 0)
{
    Console.WriteLine($"content: {builder.BuiltCount} pieces built in {watch.Elapsed.TotalSeconds:0.0} s");
}
return shown.Count > 0 ? 1 : 0;

// Two builders at once would write the same files.
async Task<FileStream> TakeTurn()
{
    while (true)
    {
        if (Lock(Path.Combine(cache, "content.lock")) is { } turn)
            return turn;
        await Task.Delay(100);
    }
}

static FileStream? Lock(string path)
{
    try
    {
        return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
    }
    catch (IOException e) when (!Disk.IsFull(e))
    {
        return null;
    }
}
