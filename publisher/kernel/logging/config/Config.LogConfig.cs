using System.Text.RegularExpressions;
using Nexo;

namespace Quenza.Core.QLogger;

public sealed partial class Config
{
    /// <summary>
    /// One rule. An enabling rule adds its appenders at its level and above, a disabling one removes them at its level and below.
    /// </summary>
    public sealed class LogConfig
    {
        // Searching a name is the expensive part, and every change of the configuration asks again for every logger.
        private readonly Dictionary<string, bool> _matches = [];
        private HashSet<string> _appenders = [];

        /// <param name="safeMode">Turns a rule that cannot be built into one without effect, instead of throwing.</param>
        public LogConfig(bool enable, LogLevel level, string pattern, IEnumerable<string> appenders, ISet<string>? playerIds, bool safeMode)
        {
            try
            {
                Create(enable, level, pattern, appenders, playerIds);
            }
            catch (Exception e) when (safeMode)
            {
                CreateDefault();
                LogException(e);
            }
        }

        public bool Enable { get; private set; }

        public LogLevel Level { get; private set; }

        /// <summary>Searched anywhere in the logger's name.</summary>
        public Regex? Pattern { get; private set; }

        /// <summary>When there are any, the rule holds only for these players.</summary>
        public ISet<string>? PlayerIds { get; private set; }

        /// <summary>A copy of the appender names.</summary>
        public ISet<string> Appenders => Sanitize(_appenders);

        public static ISet<string> Sanitize(IEnumerable<string> appenders) => appenders.Select(Normalise).ToHashSet();

        public static void LogException(Exception e) =>
            EngineConsole.LogError($"Error while creating LogConfig instance: {e.Message} Default empty log config was created.");

        /// <summary>Reads one line; none when it is too short to hold a rule.</summary>
        internal static LogConfig? Parse(string? line)
        {
            if (line is not { Length: > 1 })
            {
                return null;
            }

            var fields = line[1..].Split(line[0]);
            if (fields.Length < 4)
            {
                return null;
            }

            var enable = fields[0].Equals("enable", StringComparison.OrdinalIgnoreCase);
            var players = fields.Length > 4 ? fields[4].Split(',').Select(static id => id.Trim()).ToHashSet() : null;
            return new LogConfig(enable, Enum.Parse<LogLevel>(fields[1], true), fields[2], fields[3].Split(','), players, false);
        }

        internal bool AppliesTo(LogLevel level) => Enable ? level >= Level : level <= Level;

        internal bool AppliesTo(string? playerId) =>
            PlayerIds is not { Count: > 0 } players || (playerId != null && players.Contains(playerId));

        internal bool Names(string appender) => _appenders.Contains(appender);

        /// <summary>Called under the configuration's lock.</summary>
        internal bool Matches(string loggerName)
        {
            if (!_matches.TryGetValue(loggerName, out var matches))
            {
                _matches[loggerName] = matches = Pattern?.IsMatch(loggerName) == true;
            }

            return matches;
        }

        private void Create(bool enable, LogLevel level, string pattern, IEnumerable<string> appenders, ISet<string>? playerIds)
        {
            Enable = enable;
            Level = level;
            Pattern = new Regex(pattern);
            _appenders = [.. Sanitize(appenders)];
            PlayerIds = playerIds;
        }

        private void CreateDefault() => Create(false, LogLevel.Trace, @"[^\s\S]", [], new HashSet<string>());
    }
}
