using System.Diagnostics.CodeAnalysis;
using Nexo;

namespace Quenza.Core.QLogger;

/// <summary>
/// Decides which appenders take which levels from which logger: an ordered list of rules, later ones overriding earlier ones.
/// One lock guards all rules and appenders of the process; any thread may call.
/// </summary>
public sealed partial class Config
{
    private const string DefaultAppender = "console";

    private static Config? _currentConfig;
    private static string? _playerId;

    private readonly List<LogConfig> _logConfigs;

    static Config() => ProcessState.OnReset(Reset);

    /// <summary>Reads rules from text; an invalid line throws.</summary>
    public Config(IEnumerable<string?> configLines)
        : this(configLines.Select(LogConfig.Parse).OfType<LogConfig>())
    {
    }

    public Config(IEnumerable<LogConfig> logConfigs) => _logConfigs = [.. logConfigs];

    /// <summary>Raised after every change that can alter where messages go.</summary>
    public static event Action? OnConfigChanged;

    /// <summary>
    /// The rules in force. Without any, the first reader sets the default: everything from info upwards goes to the console.
    /// </summary>
    [AllowNull]
    public static Config Current
    {
        get
        {
            lock (Gate)
            {
                if (_currentConfig == null)
                {
                    _currentConfig = new Config([new LogConfig(true, LogLevel.Info, ".*", [DefaultAppender], new HashSet<string>(), true)]);
                    RegisterDefaultAppender();
                }

                return _currentConfig;
            }
        }

        set
        {
            lock (Gate)
            {
                _currentConfig = value;
                if (AllAppenders.Count == 0)
                {
                    RegisterDefaultAppender();
                }
            }

            RaiseConfigChanged();
        }
    }

    /// <summary>The current player, for rules that are restricted to some players.</summary>
    public static string? PlayerId
    {
        get => _playerId;
        set => SetPlayerId(value);
    }

    /// <summary>A copy of the rules.</summary>
    public IReadOnlyList<LogConfig> LogConfigs
    {
        get
        {
            lock (Gate)
            {
                return [.. _logConfigs];
            }
        }
    }

    /// <summary>Guards all static state and the rules of every configuration. A thread that holds it may take it again.</summary>
    internal static Lock Gate { get; } = new();

    public static void SetPlayerId(string? newPlayerId)
    {
        lock (Gate)
        {
            _playerId = newPlayerId;
        }

        RaiseConfigChanged();
    }

    /// <summary>Adds a rule at the end; false for none and for one that is there.</summary>
    public bool AddLogConfig(LogConfig? logConfig)
    {
        lock (Gate)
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
        lock (Gate)
        {
            if (logConfig == null || !_logConfigs.Remove(logConfig))
            {
                return false;
            }
        }

        RaiseConfigChanged();
        return true;
    }

    /// <summary>The appenders that take a level from a logger, as a mask: bit i stands for the appender at index i.</summary>
    public uint GetAppenders(string? name, LogLevel level)
    {
        if (string.IsNullOrEmpty(name))
        {
            return 0;
        }

        lock (Gate)
        {
            var mask = 0u;
            foreach (var rule in _logConfigs)
            {
                if (rule.AppliesTo(level) && rule.AppliesTo(_playerId) && rule.Matches(name))
                {
                    var named = MaskOf(rule);
                    mask = rule.Enable ? mask | named : mask & ~named;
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
            // Whoever changes the configuration is not answerable for those who follow it.
        }
    }

    private static void Reset()
    {
        lock (Gate)
        {
            OnConfigChanged = null;
            _currentConfig = null;
            _playerId = null;
            ClearAppenders();
        }
    }
}
