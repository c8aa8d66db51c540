using System.Collections.Concurrent;
using Nexo;

namespace Quenza.Core.QLogger;

/// <summary>Loggers of static classes, which cannot be type arguments of <see cref="Log{T}"/>.</summary>
public static class Log
{
    private static readonly ConcurrentDictionary<Type, LoggerBase> Loggers = [];

    static Log() => ProcessState.OnReset(Loggers.Clear);

    /// <summary>The logger named after a class; made at the first call and kept.</summary>
    public static LoggerBase For(Type type) => Loggers.GetOrAdd(type, static t => LoggerFactory.Instance.ForType(t));
}
