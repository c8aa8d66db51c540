using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Context;

/// <summary>Writes a game's settings into contexts.</summary>
public interface IContextInitializer
{
    void Initialize();
}

/// <summary>The settings of one service, which are read and validated before the service awakes.</summary>
public interface ISubContextDef
{
    void Init();

    bool Validate(out string? notValidatedReason);
}

/// <summary>Runs several initializers in order. If one fails, the others still run.</summary>
public class ContextInitializerArray : IContextInitializer
{
    private readonly List<IContextInitializer> _list = [];
    private readonly Logger _logger = Logger.Factory.Create<ContextInitializerArray>();

    public ContextInitializerArray(IContextInitializer[]? contextInitializers = null)
    {
        foreach (var initializer in contextInitializers ?? [])
        {
            Add(initializer);
        }
    }

    public void Add(IContextInitializer contextInitializer)
    {
        if (contextInitializer.GetType() == typeof(ContextInitializerArray))
        {
            throw new NotSupportedException("Nested ContextInitializerArray is not supported.");
        }

        if (_list.Contains(contextInitializer))
        {
            _logger.Debug("Context initializer has been added already: " + GetTypeName(contextInitializer));
            return;
        }

        _logger.Debug("Adding new context initializer: " + GetTypeName(contextInitializer));
        _list.Add(contextInitializer);
    }

    public void Remove(IContextInitializer contextInitializer)
    {
        var isRemoved = _list.Remove(contextInitializer);
        var result = isRemoved
            ? "Context initializer removed from initialization list: "
            : "Context initializer is not found to be removed: ";
        _logger.Debug(result + GetTypeName(contextInitializer));
    }

    public void Initialize()
    {
        if (_list.Count == 0)
        {
            _logger.Debug("No IContextInitializer instances found to be initialize.");
            return;
        }

        foreach (var initializer in _list.ToArray())
        {
            _logger.Debug("Initializing the ContextInitializer: " + GetTypeName(initializer));
            try
            {
                initializer.Initialize();
            }
            catch (Exception e)
            {
                _logger.Error("Context initializing has been failed with an exception: " + GetTypeName(initializer), e);
            }
        }
    }

    private static string? GetTypeName(IContextInitializer initializer) => initializer.GetType().FullName;
}
