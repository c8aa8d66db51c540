namespace Quenza.Core.QLogger;

/// <summary>Randomly decides whether messages are logged.</summary>
/// <param name="sampleRate">The proportion of messages or users to log, from 0 to 1.</param>
/// <param name="sampleByUser">Whether to decide once for each user instead of for each message.</param>
public sealed class LogSampler(double sampleRate, bool sampleByUser)
{
    private Random? _random;
    private bool _isUserSampled;
    private object? _userId;

    public bool IsSampled(object? userId)
    {
        if (!sampleByUser)
        {
            _random ??= new Random();
            return _random.NextDouble() <= sampleRate;
        }

        // Without a user ID, the decision for the last user still applies.
        if (userId != null && !userId.Equals(_userId))
        {
            _userId = userId;

            // The ID is the seed, so a user gets the same decision each time the program starts.
            var random = new Random(GetStableHash(userId));
            _isUserSampled = random.NextDouble() <= sampleRate;
        }

        return _isUserSampled;
    }

    // The hash code of a string differs each time the program starts, but the decision for a user must stay the same.
    private static int GetStableHash(object userId) =>
        PrintUtil.ConvertToString(userId).Aggregate(17, static (hash, c) => unchecked((hash * 31) + c));
}
