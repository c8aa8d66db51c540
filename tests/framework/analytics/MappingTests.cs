/*
 * Compares the JSON of product mappings with exact text and checks the errors for incomplete ones.
 * Serialize sets the product, lets the test add parts and then builds from the same outer builder.
 */
using Newtonsoft.Json;
using Vrelworks.Framework.Services.Analytics;
using Xunit;

namespace Framework.Tests.Analytics;

/// <summary>Tests how revenue events describe the sold product.</summary>
public sealed class MappingTests
{
    /// <summary>
    /// The event part is opened and closed without items and the season pass is only opened, yet
    /// neither leaves a field. The mapping's own items still appear as null.
    /// </summary>
    [Fact]
    public void EmptyPartsOfAMappingAreOmitted() => Assert.Equal(
        """{"product_id":"pack","amount":5,"items":null}""",
        Serialize(static builder => builder.BeginEvent().End().BeginSeasonPass()));

    /// <summary>
    /// The offer has no items, but its type is enough to keep it. The event part appears although
    /// End is not called on it.
    /// </summary>
    [Fact]
    public void AMappingContainsTheItemsOfEachPart() => Assert.Equal(
        """{"product_id":"pack","amount":5,"items":[{"type":"seed","amount":2}],"offer":{"currency":null,"type":"spring","items":null}"""
        + ""","event":{"items":[{"item_id":"fair","type":"ticket","amount":1}]}}""",
        Serialize(static builder => builder
            .AddItem("seed", 2)
            .BeginOffer().SetType("spring").End()
            .BeginEvent().AddItem("fair", "ticket", 1)));

    /// <summary>
    /// Each case lacks one value: first the product id is empty beside a valid offer, then the
    /// offer has no type.
    /// </summary>
    [Theory]
    [InlineData("", "spring", "Validation failed: Product Id is mandatory")]
    [InlineData("pack", null, "Validation failed: Type is mandatory.")]
    public void TheErrorNamesTheMissingValue(string productId, string? offerType, string expectedMessage)
    {
        var builder = new SKUGemMappingBuilder().SetProduct(productId, 1).BeginOffer().SetType(offerType).End();
        // The builder is filled outside of Assert.Throws, so the setters must accept the
        // incomplete values and only Build may refuse them.
        var exception = Assert.Throws<InvalidOperationException>(() => builder.Build());
        Assert.Equal(expectedMessage, exception.Message);
    }

    /// <summary>Returns the JSON of a mapping for 5 units of the product "pack".</summary>
    private static string Serialize(Action<SKUGemMappingBuilder> addParts)
    {
        var builder = new SKUGemMappingBuilder().SetProduct("pack", 5);
        addParts(builder);
        return JsonConvert.SerializeObject(builder.Build());
    }
}
