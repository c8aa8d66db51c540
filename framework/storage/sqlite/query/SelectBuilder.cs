/*
 * Gathers the parts of a SELECT statement in one list per clause and joins them into SQL text in
 * GetCommandText. Methods that receive a complete entry write to these lists at once. The others
 * pass Self to a nested builder, which writes later through the Apply methods, so its part is
 * missing until it ends. Because the clauses are stored separately, they can be called in any
 * order, and only the order within a clause matters.
 */
using System.Text;

namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Collects the clauses of a SELECT statement and creates its text.</summary>
public abstract class SelectBuilder<S> : ISelectClauses<S>, ISqliteCommandBuilder
    where S : ISelectClauses<S>
{
    private readonly List<string> _fieldsTokens = [];
    /// <summary>
    /// Complete joins, each with its keyword. Their order is kept, because an ON condition may
    /// refer to tables that were joined earlier.
    /// </summary>
    private readonly List<string> _joinTokens = [];
    /// <summary>
    /// Unlike the comma-separated lists, these entries carry their own AND or OR, and
    /// GetCommandText removes the one at the very beginning.
    /// </summary>
    private readonly List<string> _whereTokens = [];
    private readonly List<string> _orderByTokens = [];
    private readonly List<string> _groupByTokens = [];
    private readonly List<string> _havingTokens = [];
    private string _selectTableToken = "";
    /// <summary>
    /// Contains its own leading line break, so that it can be appended unchanged, even when it is
    /// empty.
    /// </summary>
    private string _limitClause = "";

    /// <summary>This statement. Methods return it, so that their calls can be chained.</summary>
    protected abstract S Self { get; }

    /// <summary>
    /// Sets the only text that follows FROM, so a statement needs this call. A second call replaces
    /// the table, whereas fields and conditions accumulate.
    /// </summary>
    public S Select(string tableName, string? asAlias = null)
    {
        _selectTableToken = Helper.ApplyTableAlias(tableName, asAlias);
        return Self;
    }

    public S Fields(IEnumerable<string> fields)
    {
        _fieldsTokens.AddRange(fields);
        return Self;
    }

    /// <summary>
    /// Passes Self instead of this, because the nested builder's End method must return the type S.
    /// </summary>
    public ISelectFields<S> Fields() => new SelectFields<S>(Self);

    public S LeftJoin(string tableName, string? asAlias, string expression) => AddJoin("LEFT JOIN", tableName, asAlias, expression);

    public IJoinOrSubQueryExprScope<S> LeftJoin(string tableName, string? asAlias = null) => AddJoin("LEFT JOIN", tableName, asAlias);

    public S RightJoin(string tableName, string? asAlias, string expression) => AddJoin("RIGHT JOIN", tableName, asAlias, expression);

    public IJoinOrSubQueryExprScope<S> RightJoin(string tableName, string? asAlias = null) => AddJoin("RIGHT JOIN", tableName, asAlias);

    public S InnerJoin(string tableName, string? asAlias, string expression) => AddJoin("INNER JOIN", tableName, asAlias, expression);

    public IJoinOrSubQueryExprScope<S> InnerJoin(string tableName, string? asAlias = null) => AddJoin("INNER JOIN", tableName, asAlias);

    public S CrossJoin(string tableName, string? asAlias, string expression) => AddJoin("CROSS JOIN", tableName, asAlias, expression);

    public IJoinOrSubQueryExprScope<S> CrossJoin(string tableName, string? asAlias = null) => AddJoin("CROSS JOIN", tableName, asAlias);

    public S FullOuterJoin(string tableName, string? asAlias, string expression) =>
        AddJoin("FULL OUTER JOIN", tableName, asAlias, expression);

    public IJoinOrSubQueryExprScope<S> FullOuterJoin(string tableName, string? asAlias = null) =>
        AddJoin("FULL OUTER JOIN", tableName, asAlias);

    public S Where(IEnumerable<string> expressions)
    {
        // Every expression gets an AND, even the first, because earlier calls may already have
        // added conditions. For "a = 1" and "b = 2" alone, the clause becomes "a = 1 AND b = 2"
        // once the leading AND is trimmed. An expression must not begin with its own operator.
        _whereTokens.AddRange(expressions.Select(static expression => "AND " + expression));
        return Self;
    }

    public IConditionalExprScope<S> Where() => new ConditionalExprScope<S>(Self);

    public S OrderBy(string fieldName, OrderType orderType) => OrderBy(null, fieldName, orderType);

    /// <summary>
    /// The names of the OrderType members are written into the SQL text, so renaming one changes
    /// the statement. OrderBy("u", "name", OrderType.DESC) gives "u.name DESC".
    /// </summary>
    public S OrderBy(string? fieldAlias, string fieldName, OrderType orderType) =>
        Add(_orderByTokens, $"{Helper.ApplyFieldAlias(fieldName, fieldAlias)} {orderType}");

    public ISelectOrderBy<S> OrderBy() => new SelectOrderBy<S>(Self);

    public S GroupBy(string fieldName) => GroupBy(null, fieldName);

    public S GroupBy(string? fieldAlias, string fieldName) => Add(_groupByTokens, Helper.ApplyFieldAlias(fieldName, fieldAlias));

    public ISelectGroupBy<S> GroupBy() => new SelectGroupBy<S>(Self);

    public S Having(IEnumerable<string> expressions)
    {
        _havingTokens.AddRange(expressions);
        return Self;
    }

    public IHavingExprScope<S> Having() => new HavingExprScope<S>(Self);

    /// <summary>
    /// Limit(10, 20) gives "LIMIT 20, 10", and a skip of zero or less gives "LIMIT 10". A second
    /// call replaces the first.
    /// </summary>
    public S Limit(int first, int skip = 0)
    {
        // In SQLite, the first of two numbers is the number of rows to skip.
        _limitClause = skip >= 1 ? $"\nLIMIT {skip}, {first}" : $"\nLIMIT {first}";
        return Self;
    }

    /// <summary>
    /// Only reads the collected parts, so it can be called repeatedly and between further
    /// additions. Clauses are written in the order that SQL demands, whatever the order of the
    /// calls. Select("users", "u") with Limit(5) gives "SELECT * ", "FROM users u" and "LIMIT 5" on
    /// separate lines, because without fields the statement selects all columns.
    /// </summary>
    public virtual string GetCommandText()
    {
        var text = new StringBuilder("SELECT ").AppendJoin(", ", _fieldsTokens).Append(_fieldsTokens.Count == 0 ? "* " : "");
        text.Append("\nFROM ").Append(_selectTableToken);
        _joinTokens.ForEach(join => text.Append('\n').Append(join).Append(' '));
        AppendClause(text, "WHERE", Helper.LeftLogicalOprTrim(string.Join("\n\t", _whereTokens)), " ");
        AppendClause(text, "GROUP BY", string.Join(", ", _groupByTokens), "\n ");
        AppendClause(text, "HAVING", Helper.LeftLogicalOprTrim(string.Join("\n\t", _havingTokens)), " ");
        AppendClause(text, "ORDER BY", string.Join(", ", _orderByTokens), " ");
        return text.Append(_limitClause).Append("\n\n").ToString();
    }

    void ISelectFieldsDelegate.ApplySelectFields(Type sender, string[] tokens) => Fields(tokens);

    /// <summary>Does nothing, because this comparison does not belong to a clause such as WHERE.</summary>
    void IExprDelegate.ApplyExpr(Type sender, string token)
    {
    }

    /// <summary>
    /// The token is written unchanged, so it must already contain the join keyword and the table.
    /// </summary>
    void IJoinOrSubQueryExprDelegate.ApplyJoinOrSubQueryExpr(Type sender, string token) => _joinTokens.Add(token);

    void IConditionalExprDelegate.ApplyConditionalExpr(Type sender, string token) => AddConditions(_whereTokens, token);

    void ISelectGroupByDelegate.ApplySelectGroupBy(Type sender, string token) => _groupByTokens.Add(token);

    void ISelectOrderByDelegate.ApplySelectOrderBy(Type sender, string token) => _orderByTokens.Add(token);

    void IHavingExprDelegate.ApplyHavingExpr(Type sender, string token) => AddConditions(_havingTokens, token);

    /// <summary>Always throws, because only the conditions of a clause can contain a subquery.</summary>
    void ISubSelectDelegate.ApplySubSelect(Type sender, string query) =>
        throw new NotImplementedException("Only the conditions of a clause can contain a subquery.");

    /// <summary>
    /// Leaves out the keyword when there are no entries, because a bare WHERE or ORDER BY is a
    /// syntax error.
    /// </summary>
    private static void AppendClause(StringBuilder text, string keyword, string entries, string end)
    {
        if (entries.Length > 0)
        {
            text.Append('\n').Append(keyword).Append(" \n\t").Append(entries).Append(end);
        }
    }

    private static void AddConditions(List<string> tokens, string token)
    {
        // A nested builder that ended without conditions adds nothing. An empty entry would make
        // the next condition look like a later one.
        if (token.Length == 0)
        {
            return;
        }

        // Operators are recognized only in capitals and with white space after them, so "ORDER_ID
        // = 1" still gets an AND. The first entry needs none.
        var needsOperator = tokens.Count > 0 && !Helper.StartsWithLogicalOperator(token);
        tokens.Add(needsOperator ? "AND " + token : token);
    }

    /// <summary>
    /// The parentheses keep the whole expression together as the join condition, for example "LEFT
    /// JOIN orders o ON (o.user_id = u.id)".
    /// </summary>
    private S AddJoin(string joinLiteral, string tableName, string? asAlias, string expression) =>
        Add(_joinTokens, $"{joinLiteral} {Helper.ApplyTableAlias(tableName, asAlias)} ON ({expression})");

    /// <summary>
    /// Adds nothing to the list yet. The finished join arrives through ApplyJoinOrSubQueryExpr.
    /// </summary>
    private JoinOrSubQueryExprScope<S> AddJoin(string joinLiteral, string tableName, string? asAlias) =>
        new(Self, joinLiteral, tableName, asAlias);

    private S Add(List<string> tokens, string token)
    {
        tokens.Add(token);
        return Self;
    }
}
