using System.Globalization;

namespace Quenza.Qdk.Services.Common;

/// <summary>Reads and validates the lines of text in which jobs are stored.</summary>
internal static class JobLines
{
    private const int MaxCheckedLength = 32;

    /// <summary>Returns the job stored in a line, or null if the line cannot be used. Can throw if the line is damaged.</summary>
    public static T? Read<T>(this IJobSerializer<T> serializer, string line)
    {
        var comma = line.LastIndexOf(',');
        var job = serializer.Deserialize(line[..comma], line[(comma + 1)..]);
        return job != null && serializer.IsValid(job) ? job : default;
    }

    /// <summary>Returns what is wrong with the format of a line, or null if it is valid. Does not parse the data in the line.</summary>
    public static string? FindError(string? line)
    {
        if (string.IsNullOrEmpty(line))
        {
            return "Serialized string is null or empty";
        }

        // The shortest line consists of one character of data, a comma and one character of attributes.
        if (line.Length < 3)
        {
            return "Serialized string is too short";
        }

        for (var i = Math.Min(line.Length, MaxCheckedLength) - 1; i >= 0; i--)
        {
            if (char.IsControl(line[i]) && !char.IsWhiteSpace(line[i]))
            {
                return string.Create(
                    CultureInfo.InvariantCulture, $"Serialized string contains wrong char with code {(int)line[i]} at position {i}");
            }
        }

        var comma = line.LastIndexOf(',');
        if (comma < 0)
        {
            return "Serialized string does not contain 'comma' as separator";
        }

        return comma == line.Length - 1 ? "Serialized string ends with 'comma'" : null;
    }
}
