namespace Vrelworks.Framework.Core.Context;

/// <summary>A fluent builder for contexts, which are named groups of settings.</summary>
public class ContextBuilder
{
    public static ContextBuilder Create() => new();

    /// <summary>Creates a context if it does not exist. An existing context keeps its data.</summary>
    public ContextDataBuilder BeginContext(string contextName)
    {
        var context = Context.GetInstance();
        context.CreateContext(contextName);
        return new ContextDataBuilder(this, contextName, context);
    }
}

/// <summary>A fluent builder for the settings in one context.</summary>
public class ContextDataBuilder(ContextBuilder contextBuilder, string contextName, Context context)
{
    public ContextDataBuilder PutData(string dataKey, object? data, bool updateIfExists = false)
    {
        context.PutData(contextName, dataKey, data, updateIfExists);
        return this;
    }

    public ContextDataBuilder RemoveData(string dataKey)
    {
        context.RemoveData(contextName, dataKey);
        return this;
    }

    public ContextBuilder EndContext() => contextBuilder;
}
