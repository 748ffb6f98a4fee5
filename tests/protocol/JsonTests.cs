/*
 * Checks the rules Json keeps when it turns records into text and back. Read makes a new object
 * from a text, while Overwrite fills one that already exists, so the nested Settings starts with
 * values that show what an overwrite touches and what it leaves. The last test measures time
 * through Best and so depends on the machine it runs on.
 */
using System.Diagnostics;
using System.Text.Json;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Protocol;

public class JsonTests
{
    [Fact]
    public void A_request_is_compact_with_its_header_first_and_readable_text()
    {
        // The backslashes in the expected raw string are part of the JSON. Only the quotes and the
        // line break are escaped, while the Japanese letters, the slash, the angle bracket and the
        // emoji stay as they are.
        var request = new ApiTavrinRequestUserUpdateUserName { name = "日本 \"é\"/<😀\n" };
        Assert.Equal(
            """{"requestHeader":{"userId":0,"session":"","appVer":0,"nonce":0,"timestamp":0,"signature":""},"name":"日本 \"é\"/<😀\n"}""",
            Json.Write(request)
        );
    }

    [Fact]
    public void Every_record_of_a_command_can_be_written_and_read()
    {
        foreach (Type type in typeof(Api).Assembly.GetTypes())
        {
            // The two base types pass this filter too, so CreateInstance must be able to make them
            // as well; it throws for an abstract class or one without a public parameterless
            // constructor.
            if (!type.IsAssignableTo(typeof(ApiTavrinRequest)) && !type.IsAssignableTo(typeof(ApiTavrinResponse)))
                continue;
            object record = Activator.CreateInstance(type)!;
            string text = Json.Write(record);
            // The text goes back into the record it came from, so the second Write shows whether
            // reading changed anything.
            Assert.True(Json.Overwrite(text, record), type.Name);
            Assert.Equal(text, Json.Write(record));
        }
        // Two commands with one path would make the distinct count the smaller one.
        Assert.Equal(Api.All.Count, Api.All.DistinctBy(command => command.Path).Count());
        Assert.Equal(12, Api.All.Count(command => command.Session == Session.NotNeeded));
    }

    private class Settings
    {
        public int volume = 7;
        public string name = "Milo";
        public SimpleItem? item = new() { itemId = 5, quantity = 9 };
        public List<int> marks = [1, 2];
        public Definitions.Version kind = Definitions.Version.TYPE_TERMS_VERSION;

        /// <summary>
        /// The attribute opens a private field to Json: the text's 10 replaces the 3, while
        /// m_hidden keeps its 4 although the text offers 100.
        /// </summary>
        [JsonField]
        private int m_stored = 3;
        private int m_hidden = 4;

        public int Sum => m_stored + m_hidden;
    }

    [Fact]
    public void Overwriting_keeps_what_the_text_lacks()
    {
        var settings = new Settings();
        Assert.True(
            Json.Overwrite(
                """{"later":{"a":[1,{}]},"item":{"quantity":2},"marks":[3],"kind":1,"m_stored":10,"m_hidden":100,"name":null}""",
                settings
            )
        );
        // The missing volume stays 7, a null string becomes empty, and the item is filled in
        // place, so itemId 5 survives beside the new quantity 2. Sum is 10 + 4.
        Assert.Equal((7, "", 5, 2, 14), (settings.volume, settings.name, settings.item!.itemId, settings.item.quantity, settings.Sum));
        // A list is replaced and not appended to, or this would be 1, 2, 3.
        Assert.Equal([3], settings.marks);
        Assert.Equal(Definitions.Version.TYPE_SERVER_VERSION, settings.kind);
        // Unlike the string above, an object field does take the null.
        Assert.True(Json.Overwrite("""{"item":null}""", settings));
        Assert.Null(settings.item);
    }

    /// <summary>Screens go through the records of an answer, and one hole would end them.</summary>
    [Fact]
    public void A_hole_in_a_list_is_left_out() =>
        Assert.Equal(
            [1, 2],
            Json.Read<ApiTavrinResponseItemItemList>("""{"itemList":[{"itemId":1},null,{"itemId":2}]}""")!
                .itemList.Select(item => item.itemId)
        );

    [Theory]
    [InlineData("")]
    [InlineData(" \n")]
    [InlineData("null")]
    public void Nothing_reads_as_no_object(string text) => Assert.Null(Json.Read<SimpleItem>(text));

    /// <summary>
    /// In order: a text cut off, a value of the wrong type, a bracket too many, an array in place
    /// of an object, and no JSON at all.
    /// </summary>
    [Theory]
    [InlineData("""{"itemId":1,"quan""")]
    [InlineData("""{"itemId":"many"}""")]
    [InlineData("""{"itemId":1}}""")]
    [InlineData("[1]")]
    [InlineData("<html>502</html>")]
    public void Half_an_answer_or_a_wrong_one_is_an_error(string text) =>
        Assert.ThrowsAny<JsonException>(() => Json.Read<SimpleItem>(text));

    [Fact]
    public void A_full_item_list_reads_within_a_third_of_a_frame()
    {
        // Both limits are in milliseconds; a frame at 60 per second lasts 16.7.
        const double MostToRead = 5,
            MostToWrite = 0.05;
        var list = new ApiTavrinResponseItemItemList();
        for (int i = 0; i < 500; i++)
        {
            var item = new Item
            {
                itemId = 13100100 + i,
                instanceItemId = 1_000_000 + i,
                obtainTime = 1_700_000_000,
                recyclePrice = 100,
            };
            for (int slot = 0; slot < 6; slot++)
                item.customizeList.Add(new CustomizeSlot { slot = slot, customizeId = 100 + slot });
            item.bodySkillList.Add(new BodySkillSlot());
            item.awakeningSkillList.Add(new AwakeningSkillSlot());
            list.itemList.Add(item);
        }
        byte[] text = Json.WriteBytes(list);
        var request = new ApiTavrinRequestRaceEntryRace { raceUniqueId = "1:2:3" };

        double read = Best(() => Json.Read<ApiTavrinResponseItemItemList>(text), MostToRead);
        double write = Best(() => Json.Write(request), MostToWrite);
        TestContext.Current.SendDiagnosticMessage("500 parts read in {0:f2} ms, a request written in {1:f1} µs", read, write * 1000);
        Assert.True(read < MostToRead && write < MostToWrite, $"read {read} ms, write {write} ms");
    }

    // The best of as many as it takes: other work on the machine must not fail the check.
    private static double Best(Action action, double most)
    {
        double best = double.MaxValue;
        // The loop ends with the first run below the limit, so a good machine pays for few runs,
        // and only one that stays too slow uses up the 20 seconds.
        for (long end = Environment.TickCount64 + 20_000; best >= most && Environment.TickCount64 < end; )
        {
            long start = Stopwatch.GetTimestamp();
            action();
            best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        return best;
    }
}
