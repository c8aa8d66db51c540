namespace Vrelworks.Framework.Core.Context;

/// <summary>Writes contexts in a chain: begin one, put its data, end it, begin the next.</summary>
public class ContextBuilder
{
    public static ContextBuilder Create() => new();

    /// <summary>Opens a context; an existing one keeps its data.</summary>
    public ContextDataBuilder BeginContext(string contextName)
    {
        var context = Context.GetInstance();
        context.CreateContext(contextName);
        return new ContextDataBuilder(this, contextName, context);
    }
}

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
