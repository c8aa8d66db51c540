using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Context;

/// <summary>Writes a game's settings into contexts.</summary>
public interface IContextInitializer
{
    void Initialize();
}

/// <summary>A service's own section of the settings: read, then checked before the service wakes.</summary>
public interface ISubContextDef
{
    void Init();

    bool Validate(out string? notValidatedReason);
}

/// <summary>Runs several initializers in order; one that fails does not stop the others.</summary>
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
            _logger.Debug("Context initializer has been added already: " + NameOf(contextInitializer));
            return;
        }

        _logger.Debug("Adding new context initializer: " + NameOf(contextInitializer));
        _list.Add(contextInitializer);
    }

    public void Remove(IContextInitializer contextInitializer) => _logger.Debug(
        (_list.Remove(contextInitializer)
            ? "Context initializer removed from initialization list: "
            : "Context initializer is not found to be removed: ") + NameOf(contextInitializer));

    public void Initialize()
    {
        if (_list.Count == 0)
        {
            _logger.Debug("No IContextInitializer instances found to be initialize.");
            return;
        }

        foreach (var initializer in _list.ToArray())
        {
            _logger.Debug("Initializing the ContextInitializer: " + NameOf(initializer));
            try
            {
                initializer.Initialize();
            }
            catch (Exception e)
            {
                _logger.Error("Context initializing has been failed with an exception: " + NameOf(initializer), e);
            }
        }
    }

    private static string? NameOf(IContextInitializer initializer) => initializer.GetType().FullName;
}
