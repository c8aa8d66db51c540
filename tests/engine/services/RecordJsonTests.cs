/*
 * Checks how RecordJson turns objects into JSON text and back, using small private record types
 * that cover fields, properties, nested objects, collections and a two-dimensional array. Write
 * and Read are tested as a round trip, and Populate as a merge into an existing object. Strict
 * reading reports the first error by its path, whereas ReadValidMembers passes the path of each
 * unusable value to a callback and carries on. The last test covers input nested too deeply to be
 * read.
 */
using Xunit;

namespace Nexo.Tests.Services;

public class RecordJsonTests
{
    private enum Ripeness
    {
        Green,
        Ripe,
    }

    private struct Cell
    {
        public int x;
        public int y;
    }

    private sealed class Field
    {
        public List<Crop> crops = [];
    }

    private sealed class Crop
    {
        public string? id;
        /// <summary>
        /// The default differs from zero, so tests can tell a member that was left alone from one
        /// that was reset.
        /// </summary>
        public int level = 1;
        public Cell cell;
        public Ripeness ripeness;
        public ulong xp;
        public float timer;
        public DateTime planted;
        public Dictionary<string, int>? amounts;
        public int[,]? recipes;

        /// <summary>
        /// The initial items reveal whether reading replaces a list or appends to it: reading [9]
        /// must give [9], not [1, 2, 9].
        /// </summary>
        public List<int> Prices { get; set; } = [1, 2];

        public Crop? Neighbour { get; set; }
    }

    [Fact]
    public void RecordsAreWrittenCompactlyAndReadBack()
    {
        const string Json = """
            {"id":null,"level":3,"cell":{"x":1,"y":-2},"ripeness":1,"xp":18446744073709551615,"timer":0.1,"planted":"2024-05-01T18:30:12.5000000Z","amounts":{"zucchini":2,"apple":1},"recipes":[[1,2],[3,4]],"Prices":[7],"Neighbour":null}
            """;
        var crop = new Crop
        {
            level = 3,
            cell = new Cell { x = 1, y = -2 },
            ripeness = Ripeness.Ripe,
            xp = ulong.MaxValue,
            timer = 0.1f,
            planted = new DateTime(2024, 5, 1, 18, 30, 12, 500, DateTimeKind.Utc),
            amounts = new Dictionary<string, int> { ["zucchini"] = 2, ["apple"] = 1 },
            recipes = new[,] { { 1, 2 }, { 3, 4 } },
            Prices = [7],
        };

        Assert.Equal(Json, RecordJson.Write(crop));
        // Crop does not define equality, so the copy is compared by writing it again.
        Assert.Equal(Json, RecordJson.Write(RecordJson.Read<Crop>(Json)));
    }

    [Fact]
    public void PopulateSetsOnlyTheMembersInTheJson()
    {
        var crop = new Crop { id = "tomato", Neighbour = new Crop { id = "cow" } };

        // Names match regardless of case, and the existing neighbour is filled in place, which is
        // why it keeps its id "cow".
        RecordJson.Populate(crop, """{"LEVEL":5,"unknown":[{}],"prices":[9],"neighbour":{"level":2}}""");

        Assert.Equal("tomato", crop.id);
        Assert.Equal(5, crop.level);
        Assert.Equal("cow", crop.Neighbour.id);
        Assert.Equal(2, crop.Neighbour.level);
        Assert.Equal([9], crop.Prices);
    }

    [Theory]
    [InlineData("""{"id":"s3cr3t","level":"s3cr3t"}""", "level")]
    [InlineData("""{"amounts":{"a":"s3cr3t"}}""", "amounts.a")]
    [InlineData("""{"planted":"s3cr3t"}""", "planted")]
    [InlineData("""{"id":"s3cr3t" "level":1}""", "id")]
    [InlineData("""{"id":"s3cr3t"} s3cr3t""", "")]
    [InlineData("""["s3cr3t"]""", "")]
    [InlineData("null", "")]
    [InlineData("", "")]
    public void AnErrorContainsThePathButNoValue(string json, string path)
    {
        var error = Assert.Throws<JsonFormatException>(() => RecordJson.Populate(new Crop(), json));

        Assert.Equal(path, error.Path);
        // The text of an exception includes its inner exceptions, so a value must not leak through
        // those either.
        Assert.DoesNotContain("s3cr3t", error.ToString(), StringComparison.Ordinal);
    }

    [Fact]
    public void ReadValidMembersSkipsInvalidValuesOnly()
    {
        const string Json = """
            {"level":"many","amounts":{"apple":1,"plum":[{}],"pear":2},"prices":[3,"x",4],"neighbour":{"id":"cow","cell":5},"xp":7}
            """;
        var skippedPaths = new List<string>();

        var crop = RecordJson.ReadValidMembers<Crop>(Json, skippedPaths.Add)!;

        // Indexes count the items in the JSON, so "x" is prices[1] although the resulting list
        // holds only 3 and 4.
        Assert.Equal(["level", "amounts.plum", "prices[1]", "neighbour.cell"], skippedPaths);
        Assert.Equal(1, crop.level);
        Assert.Equal(7ul, crop.xp);
        Assert.Equal("cow", crop.Neighbour!.id);
        Assert.Equal(["apple", "pear"], crop.amounts!.Keys);
        Assert.Equal([3, 4], crop.Prices);
        // Without its last two characters, the JSON ends after "xp": and is malformed, which is an
        // error rather than a value to skip.
        Assert.Throws<JsonFormatException>(() => RecordJson.ReadValidMembers<Crop>(Json[..^2], skippedPaths.Add));
    }

    [Theory]
    [InlineData(""" "level":"many" """)]
    [InlineData(""" "amounts":7 """)]
    [InlineData(""" "cell":{"x":3,"y":"far"} """)]
    [InlineData(""" "cell":null """)]
    public void AnInvalidValueInAListItemDoesNotAffectItsOtherMembers(string invalidMember)
    {
        var field = RecordJson.ReadValidMembers<Field>($$"""{"crops":[{"xp":7,{{invalidMember}}},{"id":"cow"}]}""", static _ => { })!;

        // The invalid members and the missing ones have their default values.
        (ulong Xp, int CellX, int Level)[] expectedCrops = [(7, 0, 1), (0, 0, 1)];
        // A struct is taken completely or not at all: x stays 0 although its 3 was valid, because
        // y was not.
        Assert.Equal(expectedCrops, field.crops.Select(static crop => (crop.xp, crop.cell.x, crop.level)));
    }

    [Fact]
    public void DeeplyNestedJsonIsRejected()
    {
        var nested = string.Concat(Enumerable.Repeat("{\"Neighbour\":", 100_000));

        // A stack overflow cannot be caught and would end the whole test run, so the depth must be
        // limited before that.
        Assert.Throws<JsonFormatException>(() => RecordJson.Read<Crop>(nested));
        // Skipping the value of an unknown member must respect the limit too.
        Assert.Throws<JsonFormatException>(() => RecordJson.Populate(new Crop(), "{\"unknown\":" + nested));
    }
}
