using System.Text.RegularExpressions;
using Nexo;

namespace Quenza.Core.QLogger;

public sealed partial class Config
{
    /// <summary>A rule that adds or removes appenders for loggers whose names match a pattern.</summary>
    /// <remarks>
    /// An enabling rule adds its appenders for its level and all higher levels. A disabling rule removes its appenders for its level and
    /// all lower levels.
    /// </remarks>
    public sealed class LogConfig
    {
        // Whether the pattern matches a logger's name. Cached, because every configuration change evaluates all rules for all
        // loggers.
        private readonly Dictionary<string, bool> _cachedMatches = [];
        private HashSet<string> _appenders = [];

        /// <param name="safeMode">Whether invalid arguments create a rule that has no effect instead of throwing an exception.</param>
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

        /// <summary>A regular expression that must match the name of the logger or a part of it.</summary>
        public Regex? Pattern { get; private set; }

        /// <summary>The IDs of the players that the rule applies to. If null or empty, the rule applies to all players.</summary>
        public ISet<string>? PlayerIds { get; private set; }

        /// <summary>The names of the appenders that the rule adds or removes. The set is a copy.</summary>
        public ISet<string> Appenders => Sanitize(_appenders);

        public static ISet<string> Sanitize(IEnumerable<string> appenders) => appenders.Select(NormalizeName).ToHashSet();

        public static void LogException(Exception e) =>
            EngineConsole.LogError($"Error while creating LogConfig instance: {e.Message} Default empty log config was created.");

        /// <summary>Reads a rule from a line. Returns null if the line has too few fields, and throws if a field is invalid.</summary>
        /// <param name="line">
        /// The fields: "enable" or "disable", level, name pattern, appenders and, optionally, player IDs. The first character of the line
        /// separates the fields, and a comma separates the elements of a list.
        /// </param>
        internal static LogConfig? Parse(string? line)
        {
            if (line is not { Length: > 1 })
            {
                return null;
            }

            var separator = line[0];
            var fields = line[1..].Split(separator);
            if (fields.Length < 4)
            {
                return null;
            }

            var enable = fields[0].Equals("enable", StringComparison.OrdinalIgnoreCase);
            var level = Enum.Parse<LogLevel>(fields[1], ignoreCase: true);
            var pattern = fields[2];
            var appenders = fields[3].Split(',');
            var playerIds = fields.Length > 4 ? fields[4].Split(',').Select(static id => id.Trim()).ToHashSet() : null;
            return new LogConfig(enable, level, pattern, appenders, playerIds, safeMode: false);
        }

        internal bool AppliesTo(LogLevel level) => Enable ? level >= Level : level <= Level;

        internal bool AppliesTo(string? playerId)
        {
            if (PlayerIds == null || PlayerIds.Count == 0)
            {
                return true;
            }

            return playerId != null && PlayerIds.Contains(playerId);
        }

        internal bool UsesAppender(string appender) => _appenders.Contains(appender);

        /// <summary>Returns whether the pattern matches a logger's name. Must be called while the configuration's lock is held.</summary>
        internal bool Matches(string loggerName)
        {
            if (!_cachedMatches.TryGetValue(loggerName, out var isMatch))
            {
                isMatch = Pattern?.IsMatch(loggerName) == true;
                _cachedMatches[loggerName] = isMatch;
            }

            return isMatch;
        }

        private void Create(bool enable, LogLevel level, string pattern, IEnumerable<string> appenders, ISet<string>? playerIds)
        {
            Enable = enable;
            Level = level;
            Pattern = new Regex(pattern);
            _appenders = [.. Sanitize(appenders)];
            PlayerIds = playerIds;
        }

        private void CreateDefault()
        {
            const string UnmatchablePattern = @"[^\s\S]";
            Create(enable: false, LogLevel.Trace, UnmatchablePattern, appenders: [], playerIds: new HashSet<string>());
        }
    }
}
