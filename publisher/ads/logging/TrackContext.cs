/*
 * Holds the text fields of one track call, with empty constructor arguments stored as null.
 */
namespace Quenza.Ads;

/// <summary>A track call that the ad plug-in asks the game to log.</summary>
public class TrackContext(
    string? counter, string? kingdom, string? phylum, string? clazz, string? family, string? genus, string? value, string? milestone)
{
    /// <summary>
    /// The conversion runs only during construction, here and in the properties below. An empty
    /// string assigned later stays empty.
    /// </summary>
    public string? Counter { get; set; } = Utils.EmptyStringToNull(counter);

    public string? Kingdom { get; set; } = Utils.EmptyStringToNull(kingdom);

    public string? Phylum { get; set; } = Utils.EmptyStringToNull(phylum);

    public string? Clazz { get; set; } = Utils.EmptyStringToNull(clazz);

    public string? Family { get; set; } = Utils.EmptyStringToNull(family);

    public string? Genus { get; set; } = Utils.EmptyStringToNull(genus);

    public string? Value { get; set; } = Utils.EmptyStringToNull(value);

    public string? Milestone { get; set; } = Utils.EmptyStringToNull(milestone);

    /// <summary>
    /// Null fields leave only their label: with just the counter "a" set, the text starts with
    /// "counter:a kingdom: phylum:".
    /// </summary>
    public override string ToString() =>
        $"counter:{Counter} kingdom:{Kingdom} phylum:{Phylum} class:{Clazz} family:{Family} genus:{Genus} value:{Value} milestone:{Milestone}";
}
