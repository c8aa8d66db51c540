using Newtonsoft.Json;
using Vrelworks.Framework.Services.Analytics;
using Xunit;

namespace Framework.Tests.Analytics;

/// <summary>Tests how revenue events describe the sold product.</summary>
public sealed class MappingTests
{
    [Fact]
    public void EmptyPartsOfAMappingAreNotWritten()
    {
        Assert.Equal(
            """{"product_id":"pack","amount":5,"items":null}""",
            Serialize(static builder => builder.BeginEvent().End().BeginSeasonPass()));
        Assert.Equal(
            """{"product_id":"pack","amount":5,"items":[{"type":"seed","amount":2}],"offer":{"currency":null,"type":"spring","items":null}"""
            + ""","event":{"items":[{"item_id":"fair","type":"ticket","amount":1}]}}""",
            Serialize(static builder => builder.AddItem("seed", 2).BeginOffer().SetType("spring").End().BeginEvent().AddItem("fair", "ticket", 1)));
    }

    [Theory]
    [InlineData("", "spring", "Validation failed: Product Id is mandatory")]
    [InlineData("pack", null, "Validation failed: Type is mandatory.")]
    public void MissingValuesAreNamedInTheError(string product, string? type, string message) => Assert.Equal(
        message,
        Assert.Throws<InvalidOperationException>(() => new SKUGemMappingBuilder().SetProduct(product, 1).BeginOffer().SetType(type).End().Build()).Message);

    private static string Serialize(Action<SKUGemMappingBuilder> fill)
    {
        var builder = new SKUGemMappingBuilder().SetProduct("pack", 5);
        fill(builder);
        return JsonConvert.SerializeObject(builder.Build());
    }
}
