namespace Quenza.Core.QLogger;

/// <summary>Decides which share of messages, or of users, is logged.</summary>
/// <param name="sampleRate">The share of decisions that are yes, from 0 to 1.</param>
/// <param name="sampleByUser">Whether one decision holds for all messages of a user.</param>
public sealed class LogSampler(double sampleRate, bool sampleByUser)
{
    private Random? _rand;
    private bool _isUserSampled;
    private object? _userId;

    public bool IsSampled(object? userId)
    {
        if (!sampleByUser)
        {
            _rand ??= new Random();
            return _rand.NextDouble() <= sampleRate;
        }

        if (userId != null && !userId.Equals(_userId))
        {
            _userId = userId;
            _rand = new Random(SeedOf(userId));
            _isUserSampled = _rand.NextDouble() <= sampleRate;
        }

        return _isUserSampled;
    }

    // The platform's hash of a text differs from start to start; a user's decision should not.
    private static int SeedOf(object userId) =>
        PrintUtil.ConvertToString(userId).Aggregate(17, static (hash, c) => unchecked((hash * 31) + c));
}
