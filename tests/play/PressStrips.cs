/*
 * Walks each road, presses the keys it finds there, and saves a picture strip and a log line for
 * every press. Explore does the work: it photographs the screen, films the press, goes back with
 * Escape if other scenes or dialogs stand there, and hands the pictures to Save. Film, Moments and
 * Difference share arrays of packed pixels whose size follows from m_width and m_height, so these
 * must be set before anything is drawn. It is a tool to be looked at and asserts nothing.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;
using Tavrin.Client;
using Tavrin.Engine;
using Tavrin.Game.Driving;

namespace Tavrin.Tests.Play;

/// <summary>
/// What happens at each touch, for eyes: tools/presses touches everything that can be pressed on each screen, goes back, and draws it as a
/// strip: the screen with the place of the touch, the moments with most change, what stands then, the moments of the way back, and the
/// screen again. The log names touches that changed nothing and screens that weren't the same afterwards.
/// </summary>
public sealed class PressStrips
{
    /// <summary>
    /// Both counts of moments must stay even, because Save puts them in columns of two and reckons
    /// the width of the strip from half their sum.
    /// </summary>
    private const int MOMENTS = 6,
        MOMENTS_BACK = 4,
        FRAMES = 80,
        FRAMES_BACK = 50,
        SMALL = 4,
        MOST_PER_SCREEN = 28,
        GAP = 6;
    /// <summary>
    /// Share of pixels that must differ before two pictures count as different. At 540x960, with
    /// 518400 pixels, that is 2074 of them.
    /// </summary>
    private const float CHANGED = 0.004f;

    /// <summary>
    /// A variable that is set but empty counts as not set.
    /// </summary>
    private static string Setting(string name, string otherwise) =>
        Environment.GetEnvironmentVariable("PRESS_" + name) is { Length: > 0 } value ? value : otherwise;

    /// <summary>
    /// Holds for the whole run, over all roads: a key that appears on several screens is pressed
    /// only on the first.
    /// </summary>
    private readonly HashSet<string> m_pressed = [];
    private RunningGame m_game = null!;
    private int m_width,
        m_height,
        m_number;
    private string m_folder = "";

    /// <summary>
    /// Runs only when it is asked for by name, not with the other tests.
    /// </summary>
    [Fact(Explicit = true)]
    public void Press_everything()
    {
        int[] size = [.. Setting("SIZE", "540x960").Split('x').Select(int.Parse)];
        (m_width, m_height) = (size[0], size[1]);
        m_folder = Setting("FOLDER", "/tmp/presses");
        bool refuses = Setting("REFUSE", "") == "1";
        Directory.CreateDirectory(m_folder);
        using var game = new RunningGame(draws: true, m_width, m_height);
        m_game = game;
        // Drawing is left out between pictures to save time; Film switches it on while it records.
        game.App.Drawing.SkipsFrames = true;
        ContactSheets.Prepare(game, Setting("PLAYER", "rich"));
        foreach (string road in Setting("ROADS", string.Join(',', ContactSheets.s_roads)).Split(','))
            try
            {
                Explore(road, refuses);
            }
            catch (Exception e)
            {
                // A road that fails costs only itself: the first line of its error goes to the log
                // and the next road is tried.
                Tell($"{road}: {e.Message.Split('\n')[0]}");
            }
    }

    private void Explore(string road, bool refuses)
    {
        string problem = ContactSheets.Walk(m_game, road);
        if (problem.Length > 0)
            Tell($"{road}: {problem}");
        var sight = new Sight();
        sight.Begin(m_game.App);
        sight.Look();
        // The order of the conditions matters, since Add also notes the name. Bars above and below
        // are turned away before that, and so stay free to be pressed at the pitbox.
        List<(string name, Vector2 at)> keys =
        [
            .. sight
                .Pressable.DistinctBy(static key => key.name)
                .Where(key => (road == "pitbox" || !IsFrame(key.name)) && m_pressed.Add(key.name)),
        ];
        int look = sight.Fingerprint;
        foreach ((string name, Vector2 at) in keys.Take(MOST_PER_SCREEN))
        {
            sight.Look();
            // An earlier press may have left the screen changed, so the road is walked again. What
            // is found then becomes the new measure; otherwise a lasting change would cost a walk
            // before each further key.
            if (sight.Fingerprint != look)
            {
                ContactSheets.Walk(m_game, road);
                sight.Look();
                look = sight.Fingerprint;
            }
            // The key is looked up again because it may have moved. If it is gone, the default
            // place (0, 0) comes back and the key is passed over.
            Vector2 place = sight.Pressable.FirstOrDefault(key => key.name == name).at;
            if (place == default)
                continue;
            uint[] before = ContactSheets.Shoot(m_game);
            string stood = Standing();
            // Refusals cover only the press and what follows from it. They are lifted before the
            // way back, so that going back isn't disturbed.
            if (refuses)
                m_game.Refuse(static _ => true);
            int errors = Log.Errors;
            List<uint[]> film = Film(
                FRAMES,
                () => m_game.App.Input.Touch(0, place, TouchPhase.Began),
                () => m_game.App.Input.Touch(0, place, TouchPhase.Ended)
            );
            ContactSheets.Rest(m_game);
            uint[] after = ContactSheets.Shoot(m_game);
            m_game.Refuse(null);
            string stands = Standing();
            // If the same scenes and dialogs stand there, Escape isn't pressed, as it would leave
            // the screen under test. The last picture then stands for the way back, and Moments
            // repeats it so that the strip keeps its shape.
            List<uint[]> film_back = [film[^1]];
            uint[] again = after;
            if (stands != stood)
            {
                film_back = Film(FRAMES_BACK, () => m_game.App.Input.Press("Escape"), () => m_game.App.Input.Release("Escape"));
                ContactSheets.Rest(m_game);
                again = ContactSheets.Shoot(m_game);
            }
            float moved = Difference(before, after),
                differs = Difference(before, again);
            // The ring is drawn into the picture itself, so this must come after the comparisons.
            Mark(before, place);
            string file = $"{m_number++:000}";
            Save(Path.Combine(m_folder, file + ".png"), before, Moments(film, MOMENTS), after, Moments(film_back, MOMENTS_BACK), again);
            // NOTHING needs both a screen that ends as it began and a film without change, so a
            // key that only flashes isn't named. DIFFERS is asked only after a way back, and gives
            // the share of changed pixels: 0.05 is written as 5%.
            Tell(
                string.Create(
                    CultureInfo.InvariantCulture,
                    $"{file} {road} > {name} [{stands}]{(moved < CHANGED && film.TrueForAll(f => Difference(f, film[0]) < CHANGED) ? " NOTHING" : "")}{(stands != stood && differs > CHANGED ? $" DIFFERS {differs * 100:0}%" : "")}{(Log.Errors > errors ? " ERRORS" : "")}"
                )
            );
        }
    }

    /// <summary>The bars above and below every screen.</summary>
    private static bool IsFrame(string name) =>
        name.StartsWith("Footer", StringComparison.Ordinal) || name.StartsWith("HeaderHUD", StringComparison.Ordinal);

    /// <summary>
    /// Lists the present scenes in the fixed order of SCENE_IDS, with the number of open dialogs,
    /// so equal states give equal text and can be compared as strings.
    /// </summary>
    private static string Standing() =>
        string.Join('+', SceneStock.SCENE_IDS.Where(SceneStock.Contains))
        + (Client.Shell.DialogRoot.GetInstance?.Transform.ChildCount is > 0 and int dialogs ? $"+{dialogs} dialogs" : "");

    private void Tell(string line) => File.AppendAllText(Path.Combine(m_folder, "log"), line + "\n");

    private List<uint[]> Film(int frames, Action down, Action up)
    {
        var film = new List<uint[]>();
        m_game.App.Drawing.SkipsFrames = false;
        // Recording runs as a routine of the game, because the window can be read only at the
        // right point of a frame. The loop drives the frames until it is over.
        Routine filming = m_game.App.Routines.Start(Take());
        while (!filming.IsOver)
            m_game.App.RunFrame();
        m_game.App.Drawing.SkipsFrames = true;
        return film;

        IEnumerator Take()
        {
            for (int frame = 0; frame < frames; frame++)
            {
                // The first picture shows the screen before the touch. The key goes down in frame
                // 1 and up in frame 7, so it is held for six frames.
                if (frame == 1)
                    down();
                else if (frame == 7)
                    up();
                // The window is read once the frame has been drawn; the second yield then moves on
                // to the next frame, which makes one picture for each.
                yield return WaitEndOfFrame.Instance;
                film.Add(Shrink(m_game.App.Drawing.ReadWindow(), SMALL));
                yield return null;
            }
        }
    }

    /// <summary>So chosen that as much changes between one and the next.</summary>
    private static List<uint[]> Moments(List<uint[]> film, int count)
    {
        // Sums up the change along the film and cuts the sum into equal parts: with a total of 0.7
        // and six moments, the pictures at 0.1, 0.2 and so on to 0.6 are taken. The tiny amount
        // added at each step makes the sum grow even in a still film, whose moments are then
        // spread evenly in time.
        float[] way = new float[film.Count];
        for (int i = 1; i < film.Count; i++)
            way[i] = way[i - 1] + Difference(film[i - 1], film[i]) + 1e-6f;
        return [.. Enumerable.Range(1, count).Select(n => film[Math.Max(0, Array.FindIndex(way, w => w >= way[^1] * n / (count + 1)))])];
    }

    /// <summary>
    /// Gives the share of pixels, 0 to 1, in which at least one colour channel differs by more than
    /// 40 of 255. Fainter changes don't count. Both pictures must have the same size.
    /// </summary>
    private static float Difference(uint[] a, uint[] b)
    {
        int different = 0;
        for (int i = 0; i < a.Length; i++)
        {
            int most = 0;
            for (int shift = 0; shift < 24; shift += 8)
                most = Math.Max(most, Math.Abs((int)(a[i] >> shift & 255) - (int)(b[i] >> shift & 255)));
            if (most > 40)
                different++;
        }
        return (float)different / a.Length;
    }

    /// <summary>
    /// Averages squares of by times by pixels, each channel for itself, and makes the result
    /// opaque. The source must be as wide as the window; rows and columns that don't fill a square
    /// are dropped.
    /// </summary>
    private uint[] Shrink(uint[] pixels, int by)
    {
        int width = m_width / by,
            height = m_height / by;
        uint[] small = new uint[width * height];
        for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++)
        {
            uint red = 0,
                green = 0,
                blue = 0;
            for (int dy = 0; dy < by; dy++)
            for (int dx = 0; dx < by; dx++)
            {
                uint pixel = pixels[(y * by + dy) * m_width + x * by + dx];
                red += pixel & 255;
                green += pixel >> 8 & 255;
                blue += pixel >> 16 & 255;
            }
            uint all = (uint)(by * by);
            small[y * width + x] = red / all | green / all << 8 | blue / all << 16 | 255u << 24;
        }
        return small;
    }

    /// <summary>
    /// Draws a ring around the touched place, on pixels more than 13 and less than 19 away from it,
    /// so the key inside stays visible. It overwrites the given picture.
    /// </summary>
    private void Mark(uint[] pixels, Vector2 at)
    {
        for (int y = 0; y < m_height; y++)
        for (int x = 0; x < m_width; x++)
            if (Math.Abs((new Vector2(x, y) - at).Length() - 16) < 3)
                pixels[y * m_width + x] = 0xFFFF00FF;
    }

    private void Save(string file, uint[] before, List<uint[]> film, uint[] after, List<uint[]> film_back, uint[] again)
    {
        // Three pictures at half size and five columns of small ones, each with a gap after it. At
        // 540x960 that is 3 * 276 + 5 * 141 = 1533 pixels by 480.
        int half_width = m_width / 2,
            half_height = m_height / 2,
            small_width = m_width / SMALL,
            small_height = m_height / SMALL,
            width = 3 * (half_width + GAP) + (MOMENTS + MOMENTS_BACK) / 2 * (small_width + GAP),
            left = 0;
        uint[] all = new uint[width * half_height];
        Large(before);
        Small(film);
        Large(after);
        Small(film_back);
        Large(again);
        File.WriteAllBytes(file, Pictures.EncodePng(all, width, half_height));

        // Large and Small both move left on by the room they took, so the order of the calls above
        // is the order in the strip.
        void Large(uint[] pixels)
        {
            Put(Shrink(pixels, 2), half_width, half_height, left, 0);
            left += half_width + GAP;
        }

        void Small(List<uint[]> pictures)
        {
            // Two pictures share a column, the earlier one at row half_height - small_height and
            // the later one at row 0. With six pictures the columns are 0, 0, 1, 1, 2, 2.
            for (int i = 0; i < pictures.Count; i++)
                Put(
                    pictures[i],
                    small_width,
                    small_height,
                    left + i / 2 * (small_width + GAP),
                    i % 2 == 0 ? half_height - small_height : 0
                );
            left += pictures.Count / 2 * (small_width + GAP);
        }

        void Put(uint[] pixels, int of_width, int of_height, int x, int y)
        {
            // Copies row by row without clipping, so the picture must fit within the strip at that
            // place.
            for (int row = 0; row < of_height; row++)
                Array.Copy(pixels, row * of_width, all, (y + row) * width + x, of_width);
        }
    }
}
