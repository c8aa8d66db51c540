using System.Buffers.Text;

namespace Outside.Consent;

/// <summary>
/// Encodes consent decisions in the standard format for advertisers (TCF): a sequence of numbers with fixed bit widths, in Base64.
/// </summary>
internal static class ConsentString
{
    private const int Version = 2;
    private const int PolicyVersion = 4;
    private const int PlatformVersion = 1;
    private const int ListVersion = 1;
    private const int PurposeBitCount = 24;
    private const int PurposeCount = 11;

    /// <param name="decisionTime">When the player decided. Only the day is encoded, to protect the player's privacy.</param>
    /// <param name="language">The two-letter code of the language in which the player was asked.</param>
    /// <param name="companies">Whether each company is allowed, in the order of <see cref="ConsentCompanies.All"/>.</param>
    public static string Encode(DateTimeOffset decisionTime, string language, IReadOnlyList<bool> companies)
    {
        var bits = new List<bool>();
        var date = new DateTimeOffset(decisionTime.UtcDateTime.Date, TimeSpan.Zero);
        var deciseconds = date.ToUnixTimeMilliseconds() / 100;
        var allPurposes = ((1 << PurposeCount) - 1) << (PurposeBitCount - PurposeCount);
        var isAnyAllowed = companies.Any(static isAllowed => isAllowed);

        AddNumber(Version, 6);
        AddNumber(deciseconds, 36); // When the decisions were created.
        AddNumber(deciseconds, 36); // When the decisions were last changed.
        AddNumber(0, 12); // The simulated platform has no registered ID.
        AddNumber(PlatformVersion, 12);
        AddNumber(1, 6); // The screen on which the player was asked.
        AddLetters(language);
        AddNumber(ListVersion, 12);
        AddNumber(PolicyVersion, 6);
        AddNumber(1, 1); // The decisions apply only to this game.
        AddNumber(0, 1); // The standard texts are used.
        AddNumber(0, 12); // No special features are used.
        AddNumber(isAnyAllowed ? allPurposes : 0, PurposeBitCount);
        AddNumber(0, PurposeBitCount); // No company claims a legitimate interest.
        AddNumber(0, 1); // The purposes are disclosed in full.
        AddLetters("AA"); // The publisher's country is unknown.
        AddNumber(companies.Count, 16);
        AddNumber(0, 1); // The companies are listed as individual bits.
        bits.AddRange(companies);
        AddNumber(0, 16); // The number of companies with a legitimate interest.
        AddNumber(0, 1); // These would be listed as individual bits as well.
        AddNumber(0, 12); // The number of restrictions by the publisher.
        return ToBase64Url(bits);

        // Adds the bits of a number, beginning with the most significant bit.
        void AddNumber(long number, int bitCount)
        {
            for (var bit = bitCount - 1; bit >= 0; bit--)
            {
                bits.Add(((number >> bit) & 1) != 0);
            }
        }

        // Encodes each letter as its position in the alphabet.
        void AddLetters(string letters)
        {
            foreach (var letter in letters.ToUpperInvariant())
            {
                AddNumber(letter - 'A', 6);
            }
        }
    }

    private static string ToBase64Url(List<bool> bits)
    {
        var bytes = new byte[(bits.Count + 7) / 8];
        for (var i = 0; i < bits.Count; i++)
        {
            if (bits[i])
            {
                bytes[i / 8] |= (byte)(0x80 >> (i % 8));
            }
        }

        return Base64Url.EncodeToString(bytes);
    }
}
