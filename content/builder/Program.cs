using System.Diagnostics;
using Tavrin.Content;
using Tavrin.Content.Models;

// preview <model> <out.png>: draws a model, or a sheet of them, without a graphics card.
// build: what changed. late: also what takes minutes (music), while others may build. check: like build, then lists every problem.
string mode = args.Length > 0 ? args[0] : "build";
if (mode is not ("build" or "late" or "check" or "preview"))
{
    Console.Error.WriteLine("usage: content build | late | check | preview <model> <out.png>");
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
Directory.CreateDirectory(Path.Combine(root, ".cache"));
Builder? late = null;
if (mode == "late")
{
    late = new Builder(root, [.. Builder.FindSteps().Where(step => step.Late)], withLate: true);
    await late.Run(keeps: false);
}
using FileStream turn = await TakeTurn(Path.Combine(root, ".cache", "content.lock"));
var builder = new Builder(root, Builder.FindSteps(), made: late?.Now);
await builder.Run();
Packaging.Write(builder, Path.Combine(root, "build", "content"));

IReadOnlyList<Problem> shown = mode == "check" ? builder.Problems : [.. builder.Failures, .. late?.Failures ?? []];
foreach (Problem problem in shown)
{
    Console.WriteLine(problem);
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
static async Task<FileStream> TakeTurn(string path)
{
    while (true)
    {
        try
        {
            return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException)
        {
            await Task.Delay(100);
        }
    }
}
