using System.Diagnostics.CodeAnalysis;
using Nexo;

namespace Quenza.Core.QLogger;

/// <summary>Determines which appenders receive the messages of each logger and level.</summary>
/// <remarks>
/// Consists of an ordered list of rules, in which later rules override earlier ones. All members can be called from any thread, because a
/// single lock protects all rules and appenders in the process.
/// </remarks>
public sealed partial class Config
{
    private const string DefaultAppender = "console";

    private static Config? _currentConfig;
    private static string? _playerId;

    private readonly List<LogConfig> _logConfigs;

    static Config() => StaticState.OnReset(Reset);

    /// <summary>Parses logging rules such as "/enable/warn/.*/console", one per line.</summary>
    /// <remarks>Ignores lines with too few fields. Throws an exception if a field is invalid.</remarks>
    public Config(IEnumerable<string?> configLines)
        : this(configLines.Select(LogConfig.Parse).OfType<LogConfig>())
    {
    }

    public Config(IEnumerable<LogConfig> logConfigs) => _logConfigs = [.. logConfigs];

    /// <summary>Raised when rules, appenders or the player have changed, so that loggers must select their appenders again.</summary>
    /// <remarks>Not raised by <see cref="ClearAppenders"/>.</remarks>
    public static event Action? OnConfigChanged;

    /// <summary>The logging rules in use. By default, messages of level Info and higher are written to the console.</summary>
    [AllowNull]
    public static Config Current
    {
        get
        {
            lock (ConfigLock)
            {
                if (_currentConfig == null)
                {
                    var defaultRule = new LogConfig(
                        enable: true, LogLevel.Info, pattern: ".*", [DefaultAppender], playerIds: new HashSet<string>(), safeMode: true);
                    _currentConfig = new Config([defaultRule]);
                    RegisterDefaultAppender();
                }

                return _currentConfig;
            }
        }

        set
        {
            lock (ConfigLock)
            {
                _currentConfig = value;
                if (AppendersByName.Count == 0)
                {
                    RegisterDefaultAppender();
                }
            }

            RaiseConfigChanged();
        }
    }

    /// <summary>The ID of the current player. Some logging rules apply only to certain players.</summary>
    public static string? PlayerId
    {
        get => _playerId;
        set => SetPlayerId(value);
    }

    /// <summary>The logging rules. The list is a copy.</summary>
    public IReadOnlyList<LogConfig> LogConfigs
    {
        get
        {
            lock (ConfigLock)
            {
                return [.. _logConfigs];
            }
        }
    }

    /// <summary>The lock for all static state and the rules of all configurations. The lock is reentrant.</summary>
    internal static Lock ConfigLock { get; } = new();

    public static void SetPlayerId(string? newPlayerId)
    {
        lock (ConfigLock)
        {
            _playerId = newPlayerId;
        }

        RaiseConfigChanged();
    }

    /// <summary>Appends a rule. Returns false if the rule is null or has already been added.</summary>
    public bool AddLogConfig(LogConfig? logConfig)
    {
        lock (ConfigLock)
        {
            if (logConfig == null || _logConfigs.Contains(logConfig))
            {
                return false;
            }

            _logConfigs.Add(logConfig);
        }

        RaiseConfigChanged();
        return true;
    }

    public bool RemoveLogConfig(LogConfig? logConfig)
    {
        lock (ConfigLock)
        {
            if (logConfig == null || !_logConfigs.Remove(logConfig))
            {
                return false;
            }
        }

        RaiseConfigChanged();
        return true;
    }

    /// <summary>
    /// Returns a bit mask of the appenders that receive a logger's messages of the given level. Bit i stands for the appender at index i.
    /// </summary>
    public uint GetAppenders(string? name, LogLevel level)
    {
        if (string.IsNullOrEmpty(name))
        {
            return 0;
        }

        lock (ConfigLock)
        {
            var mask = 0u;
            foreach (var rule in _logConfigs)
            {
                if (rule.AppliesTo(level) && rule.AppliesTo(_playerId) && rule.Matches(name))
                {
                    var ruleMask = GetAppenderMask(rule);
                    mask = rule.Enable ? mask | ruleMask : mask & ~ruleMask;
                }
            }

            return mask;
        }
    }

    private static void RaiseConfigChanged()
    {
        try
        {
            OnConfigChanged?.Invoke();
        }
        catch (Exception)
        {
            // An exception in a subscriber must not affect the code that changes the configuration.
        }
    }

    private static void Reset()
    {
        lock (ConfigLock)
        {
            OnConfigChanged = null;
            _currentConfig = null;
            _playerId = null;
            ClearAppenders();
        }
    }
}
